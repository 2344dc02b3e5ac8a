/**
 * Where most people come in, by what their address has from its "#" on, and the code that they see first. It is asked
 * for at once: the app would learn of it only when its own code has come and run.
 */
const DOORS: [address: RegExp, load: () => Promise<unknown>][] = [
  [/goods(\/|%2F)detail/, () => import('../pages/goods/detail.vue')],
  [/^(#\/pages\/(index|guide).*)?$/, () => import('../areas/goods/goodsList.vue')],
]

const [, load] = DOORS.find(([address]) => address.test(window.location.hash)) ?? []
// Whoever needs it asks again, and tells.
load?.().catch(() => {})

export {}
