import { square } from '../../media'

/** Words in a spec's name that tell its colour. */
const COLOURS = Object.entries({
  米白: 'cream',
  象牙白: 'cream',
  白: 'white',
  黑: 'black',
  灰: 'grey',
  蓝: 'blue',
  绿: 'pine',
  樱花: 'pink',
  豆沙: 'rose',
  红: 'red',
  枫叶: 'rust',
  焦糖: 'rust',
  小麦: 'rust',
  抹茶: 'green',
  巧克力: 'brown',
  低脂: 'green',
})

const PIECES = /(?:^|×)(\d+)[只根块支个斤枚]/
const PACKS = /×([2-5])\D/

/** Writes the goods' name on a pack that has no words yet. */
export const labelled = (look: string, name: string) =>
  look.replace(/^(\w+\.\w+\.[\w-]+)$/, `$1.${name.split(' ')[0]}`)

/** A spec in its own colour, and in as many pieces as a picture can hold. */
export function pictureOf(look: string, spec: string): string {
  if (look.includes('+')) return square(look)
  const [, count = '1', name = '', , rest = ''] = /^(?:(\d)\*)?([\w-]+)(\.\w+)?(.*)$/.exec(look) ?? []
  const colour = COLOURS.find(([word]) => spec.includes(word))?.[1]
  const [, pieces = 1] = (rest ? PACKS : PIECES).exec(spec) ?? []
  const shown = Math.max(Number(count), Math.min(5, Number(pieces)))
  const coloured = colour ? `${name}.${colour}${rest}` : look.replace(/^\d\*/, '')
  return square(shown > 1 ? `${shown}*${coloured}` : coloured)
}
