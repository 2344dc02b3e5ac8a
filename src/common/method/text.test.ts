/*
 * Checks how copied amounts, quantities, codes and phone numbers are read. A text that is no clear
 * quantity gives undefined, whereas plainAmount still returns a text.
 */
import { expect, it } from 'vitest'
import { mobileOf, plainAmount, plainCode, quantityOf } from './text'

// "58 6800" isn't joined, as a digit follows the group of three. In "1,250 300" the separators
// differ, so only the first group is joined and the rest rules out a quantity.
it.each([
  // What was copied, and what it is as an amount and as a quantity.
  ['1,234,567.50', '1234567.50', '1234567.50'],
  ['1 234 567.50', '1234567.50', '1234567.50'],
  ['１，０００.００', '1000.00', '1000'],
  ['300.0000', '300.0000', '300'],
  ['58 680', '58680', '58680'],
  ['58 6800', '58 6800', undefined],
  ['1250 300', '1250 300', undefined],
  ['1,250 300', '1250 300', undefined],
  ['500, 600', '500, 600', undefined],
  ['1.500 300', '1.500 300', undefined],
  ['1. 500', '1. 500', undefined],
  ['240\t800', '240\t800', undefined],
  ['￥ 1,234.5 元', '1234.5', undefined],
  ['-¥12.5', '-12.5', undefined],
  ['+98.00', '98.00', '98'],
  ['12元5', '12元5', undefined],
  ['2.5万元', '2.5万', undefined],
  ['20 盒', '20 盒', '20'],
  ['5卷', '5卷', '5'],
  ['12元', '12', '12'],
  ['2箱', '2箱', undefined],
  ['2箱(24只)', '2箱(24只)', undefined],
  ['3打', '3打', undefined],
  ['5K', '5K', undefined],
  ['10-15', '10-15', undefined],
  ['', '', undefined],
])('reads "%s" as the amount %s and the quantity %s', (text, ...read) => {
  expect([plainAmount(text), quantityOf(text)]).toEqual(read)
})

// Text and unit are both normalised, so "㎡" is compared as "m2" and "％" as "%". An empty unit
// falls back to 元.
it.each([
  ['0.25 kg', 'kg', '0.25'],
  ['0.25KG', 'kg', '0.25'],
  ['250g', 'kg', '250g'],
  ['12 ㎡', '㎡', '12'],
  ['10％', '%', '10'],
  ['12元', '%', '12元'],
  ['12元', '', '12'],
])('"%s" in a field of "%s" is %s', (text, unit, amount) => expect(plainAmount(text, unit)).toBe(amount))

// The card number has 16 digits, while a mobile number has 11 and begins with 1.
it.each([
  ['+86 138-5757-0001', '+86138-5757-0001', '13857570001'],
  ['6222 0212 3456 7890', '6222021234567890', undefined],
])('"%s" is the code %s and the mobile number %s', (text, code, mobile) => {
  expect([plainCode(text), mobileOf(text)]).toEqual([code, mobile])
})
