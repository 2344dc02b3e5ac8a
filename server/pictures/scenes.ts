/** Where a thing lies: its middle and its width, in a square of 600, and how far it is turned. */
export type Spot = [x: number, y: number, size: number, turn?: number]

/** Where one thing lies, where two do, and so on. */
export const GROUPS: Spot[][] = [
  [[300, 300, 430]],
  [
    [198, 282, 300, -5],
    [402, 325, 320, 5],
  ],
  [
    [180, 262, 265, -10],
    [420, 262, 265, 10],
    [300, 354, 310],
  ],
  [
    [198, 225, 232, -8],
    [402, 225, 232, 8],
    [180, 385, 255, -4],
    [415, 385, 255, 5],
  ],
  [
    [300, 205, 222],
    [128, 255, 222, -12],
    [472, 255, 222, 12],
    [212, 388, 250, -4],
    [388, 388, 250, 6],
  ],
]

export interface Scene {
  /** What covers the picture, drawn in its width and height. */
  ground(width: number, height: number): string
  /** How near one looks, and how the things are turned and moved for it. */
  zoom?: number
  turn?: number
  shift?: [x: number, y: number]
  /** What else lies there, in the same square. */
  props?: [thing: string, spot: Spot][]
}

export const fill = (colour: string, width: number, height: number) =>
  `<path fill="${colour}" d="M0 0h${width}v${height}H0z"/>`

const shine = (light: string, deep: string) => (width: number, height: number) =>
  `<radialGradient id="shine" cy=".4"><stop stop-color="${light}"/><stop offset="1" stop-color="${deep}"/></radialGradient>` +
  fill('url(#shine)', width, height)

/** A coloured wall on which the sun falls through a window. */
const sunlit = (light: string, deep: string) => (width: number, height: number) =>
  shine(light, deep)(width, height) +
  `<path fill="#fff" opacity=".3" transform="scale(${width / 600} ${height / 600})" ` +
  'd="M150-10h120L-10 330V200zM300-10h120L-10 510V380zM610 130v140L250 610H110zM610 310v140L440 610H300z"/>'

/** A round stage before a coloured wall. */
const staged = (light: string, deep: string) => (width: number, height: number) =>
  shine(light, deep)(width, height) +
  `<path fill="${deep}" d="M0 400h${width}v${height}H0z"/><path fill="#fff" opacity=".22" d="M0 400h${width}v${height}H0z"/>` +
  `<circle cx="300" cy="245" r="200" fill="#fff" opacity=".35"/><path fill="${deep}" d="M46 442v40a254 78 0 0 0 508 0v-40z"/>` +
  `<path fill="#3d2520" opacity=".12" d="M46 442v40a254 78 0 0 0 508 0v-40z"/><ellipse cx="300" cy="442" rx="254" ry="78" fill="${light}"/>`

const wooden = (light: string, deep: string) => (width: number, height: number) => {
  const planks = Array.from({ length: Math.ceil(height / 150) }, (_, at) => {
    const y = at * 150
    const grain = `M0 ${y + 38}q${width / 2} ${at % 2 ? 16 : -14} ${width} 4M0 ${y + 92}q${width / 3} ${at % 2 ? -18 : 12} ${width}-3`
    return (
      `<path fill="${deep}" opacity="${[0.1, 0.3, 0, 0.2][at % 4]}" d="M0 ${y}h${width}v150H0z"/>` +
      `<path fill="none" stroke="${deep}" stroke-width="3" opacity=".35" d="${grain}"/><path fill="#4a2c1a" opacity=".3" d="M0 ${y}h${width}v3H0z"/>`
    )
  })
  return fill(light, width, height) + planks.join('')
}

const checked = (colour: string) => (width: number, height: number) => {
  const stripes = (length: number) =>
    Array.from({ length: Math.ceil(length / 120) }, (_, at) => at * 120 + 20)
  return (
    fill('#fffdf9', width, height) +
    `<path fill="${colour}" opacity=".32" d="${stripes(width)
      .map((x) => `M${x} 0h60v${height}h-60z`)
      .join('')}"/>` +
    `<path fill="${colour}" opacity=".32" d="${stripes(height)
      .map((y) => `M0 ${y}h${width}v60H0z`)
      .join('')}"/>`
  )
}

/** How a shop shows its goods: on a light ground, then from nearer and in other settings. */
export const STUDIO: Scene[] = [
  { ground: shine('#fdfcfa', '#efece8') },
  { ground: staged('#fdf1e8', '#f2cdb4'), zoom: 0.82, shift: [0, -6] },
  { ground: shine('#fdfcfa', '#e9e6e3'), zoom: 1.75, turn: -14, shift: [20, -40] },
  {
    ground: wooden('#e9cfae', '#c99f70'),
    zoom: 0.86,
    props: [
      ['herb', [78, 92, 190, -30]],
      ['herb', [530, 520, 170, 150]],
    ],
  },
  { ground: sunlit('#dfeee2', '#b9d9c1'), zoom: 0.92, turn: 5 },
  { ground: shine('#6b6470', '#3b3540'), zoom: 0.95 },
]

/** Where people take pictures of what they have bought. */
export const HOMES: Scene[] = [
  { ground: wooden('#e3c39c', '#bd8d5e'), turn: -9, props: [['hot-beverage', [540, 70, 230, 12]]] },
  { ground: checked('#d9534a'), zoom: 0.92, turn: 6, props: [['potted-plant', [70, 80, 230, -8]]] },
  { ground: sunlit('#f6f0e6', '#e2d6c4'), zoom: 1.15, turn: -4, props: [['open-book', [90, 560, 300, -18]]] },
  { ground: checked('#4f86b8'), turn: 12, zoom: 0.88, props: [['spoon', [545, 300, 260, 45]]] },
  { ground: wooden('#a97f60', '#7b5638'), zoom: 1.3, turn: 8, shift: [30, 20] },
  { ground: sunlit('#e8edf3', '#c8d4e2'), zoom: 0.9, turn: -12, props: [['bouquet', [90, 520, 260, 20]]] },
]
