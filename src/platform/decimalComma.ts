import { device } from './device'

/**
 * Abroad, an iPhone's keypad for decimals has a comma and no point. In "1,000", as it is pasted or typed at a desk, a
 * comma means something else.
 */
export function takeCommaAsPoint() {
  window.addEventListener('beforeinput', (event) => {
    const { target, data, cancelable, defaultPrevented } = event
    if (data !== ',' || !cancelable || defaultPrevented || device.system().platform !== 'ios') return
    if (!(target instanceof Element && target.matches('[inputmode="decimal"]'))) return
    event.preventDefault()
    document.execCommand('insertText', false, '.')
  })
}
