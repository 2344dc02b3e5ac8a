import type { CSSProperties } from 'vue'
import type { PeltoContent, PeltoPlace, PeltoSize } from '@/common/api/layout'
import { rpx, textSize } from '@/platform/size'

/** Nothing for a size that isn't set; zero counts as not set. */
export function getSize(
  size: PeltoSize | null | undefined,
  toLength: (units: number) => string = rpx,
): string | undefined {
  if (typeof size === 'string' && size.includes('%')) return size
  const units = Number.parseFloat(String(size))
  return units ? toLength(units) : undefined
}

/** Where an element's box stands in that of the layout. */
export function getPosition({ relative, left, top, right, bottom }: PeltoPlace): CSSProperties {
  if (relative) return { marginLeft: getSize(left), marginTop: getSize(top) }
  return {
    position: 'absolute',
    left: getSize(left) ?? 0,
    top: getSize(top) ?? 0,
    right: getSize(right),
    bottom: getSize(bottom),
  }
}

export function getStyle(look: PeltoContent): CSSProperties {
  return {
    color: look.color || undefined,
    fontSize: getSize(look.size, textSize),
    fontWeight: look.bold ? 600 : undefined,
    textAlign: look.align || undefined,
    background: look.bgc || undefined,
    paddingTop: getSize(look.pt),
    paddingLeft: getSize(look.pl),
    paddingBottom: getSize(look.pb) ?? getSize(look.pt),
    paddingRight: getSize(look.pr) ?? getSize(look.pl),
    height: look.bg && look.type === 'img' ? 'auto' : getSize(look.height),
    width: getSize(look.width),
    borderRadius: getSize(look.radius),
    borderWidth: getSize(look.brw),
    marginLeft: getSize(look.ml),
    marginTop: getSize(look.mt),
    lineHeight: getSize(look.lh),
    borderColor: look.brc || undefined,
    textDecoration: look.decoration || undefined,
    // The colours of a shadow hold numbers too: only marked sizes are design units.
    boxShadow: look.boxShadow?.replace(/-?[\d.]+rpx/g, rpx),
  }
}
