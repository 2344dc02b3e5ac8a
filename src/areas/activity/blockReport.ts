import type { TrackRecord } from '@/common/report/records'
import { useApp } from '@/common/services'

export const touchPoint = ({ pageX, pageY }: MouseEvent) => ({ loc_x: pageX, loc_y: pageY })

/** Records taps on the blocks of a decorated page; `et` names the block. */
export function useBlockReport() {
  const { $report } = useApp()
  return (et: string, more?: TrackRecord) =>
    $report('other', { ct: 'areas', dt: 'customize', et, action: 'click', ...more })
}
