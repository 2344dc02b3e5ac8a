import { mobileOf, plainAmount, plainCode, plainSigns, quantityOf } from '@/common/method/text'

/** Of cells or lines that were copied together, the first with a number: one below the other, they aren't one. */
const firstNumber = (text: string) => text.split(/[\t\r\n]/).find((cell) => /\p{Nd}/u.test(cell)) ?? text

/**
 * What listens to an input for a number, in place of its `maxlength`. Blanks and dashes in a copied
 * number, or in one that the keyboard offers, would take the room of its last digits: an iPhone cuts first.
 */
const readAs =
  (readText: (text: string, most: number, unit?: string) => string) =>
  (maxlength: number | string = Number.POSITIVE_INFINITY, unit?: string) => {
    const most = Number(maxlength)
    const read = (text: string) => readText(text, most, unit)
    function insert(event: Event, text?: string | null) {
      if (!text || !event.cancelable) return
      const { value, selectionStart, selectionEnd } = event.target as HTMLInputElement
      const held = value.length - ((selectionEnd ?? 0) - (selectionStart ?? 0))
      const number = (text.length > 1 ? read(firstNumber(text)) : text).slice(0, Math.max(most - held, 0))
      if (number === text) return
      event.preventDefault()
      if (number) document.execCommand('insertText', false, number)
    }
    return {
      onPaste: (event: ClipboardEvent) => insert(event, event.clipboardData?.getData('text')),
      onBeforeinput: (event: InputEvent) => insert(event, event.data),
      /** What nobody could hold back, as what an input method or the phone's own address book fills in. */
      onInputCapture(event: Event) {
        const input = event.target as HTMLInputElement
        const isDone = !(event as InputEvent).isComposing
        if (isDone && input.value.length > most) input.value = read(input.value).slice(0, most)
      },
    }
  }

/** Words part two numbers, unlike blanks, dashes and brackets. */
const WORDS = /[^\d\s.()+\p{Pd}]+/u

/** The month and the year until which a card is valid. */
const EXPIRY = /^\s*(\d\d)\s*\/\s*(\d\d)\s*$/

/** A mobile number, written as "138 0013 8000". */
const IN_GROUPS = /\b(1\d\d)[\s.\p{Pd}]+(\d{4})[\s.\p{Pd}]+(\d{4})\b/gu

/**
 * A phone, a card's number or a code: in a copied message, the one that fills the field, else the longest that fits
 * into it. A mobile one comes without its country.
 */
export const asDigits = readAs((text, most) => {
  const plain = plainSigns(text).replace(EXPIRY, '$1$2').replace(IN_GROUPS, '$1$2$3')
  // Of "123456（5分钟内有效）", or of a phone before a house number, the rest is no part.
  const filling = plain.split(/\D+/).find(({ length }) => length === most)
  if (filling) return filling
  const numbers = plain
    .split(WORDS)
    .map((number) => number.replace(/^\s*\+86|\D/g, '').replace(/^(?:00)?86(?=1\d{10}$)/, ''))
  const fitting = numbers.filter((number) => number && number.length <= most)
  return (fitting.length ? fitting : numbers).reduce((longest, number) =>
    number.length > longest.length ? number : longest,
  )
})
/** An amount, which keeps its point and its minus and loses its field's unit, or a phone. */
export const asDecimal = readAs((text, _most, unit) => mobileOf(text) ?? plainAmount(text, unit))
/** A quantity. Any other text stays as it is, for the field to refuse. */
export const asQuantity = readAs((text) => quantityOf(text) ?? text)
export const asIdNumber = readAs((text) => plainCode(text).replace(/-/g, ''))
