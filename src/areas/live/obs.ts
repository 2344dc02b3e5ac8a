import { platform } from '@/platform'

const KEY = 'liveIsObs'

/** The anchor pushes through an outside encoder, not the phone's camera. */
export const isObsChosen = () => !!platform.storage.get(KEY)

export const chooseObs = (isOn: boolean) =>
  isOn ? platform.storage.set(KEY, 1) : platform.storage.remove(KEY)

export const OBS_QUESTION = {
  content: '当前选择OBS推流，请确定已推流再点击开播，否则会导致黑屏',
  cancelText: '取消',
  confirmText: '开播',
}
