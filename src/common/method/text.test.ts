import { expect, it } from 'vitest'
import { digitsOf, mobileOf, plainAmount, plainFigure, plainNumber, quantityOf } from './text'

it.each([
  // What was copied, and what it is as: a code, a typed amount, a pasted amount, a quantity.
  ['1,234,567.50', '1234567.50', '1234567.50', '1234567.50', '1234567.50'],
  ['1 234 567.50', '1234567.50', '1234567.50', '1234567.50', '1234567.50'],
  ['１，０００.００', '1000.00', '1000.00', '1000.00', '1000'],
  ['300.0000', '300.0000', '300.0000', '300.0000', '300'],
  ['58 68', '5868', '58 68', '58 68', undefined],
  ['240\t800', '240800', '240\t800', '240\t800', undefined],
  ['￥ 1,234.5 元', '¥1234.5元', '¥1234.5元', '1234.5', undefined],
  ['-¥12.5', '-¥12.5', '-¥12.5', '-12.5', undefined],
  ['12元5', '12元5', '12元5', '12元5', undefined],
  ['2.5万元', '2.5万元', '2.5万元', '2.5万', undefined],
  ['20 盒', '20盒', '20盒', '20盒', '20'],
  ['5卷', '5卷', '5卷', '5卷', '5'],
  ['12元', '12元', '12元', '12', '12'],
  ['2箱', '2箱', '2箱', '2箱', undefined],
  ['2箱(24只)', '2箱(24只)', '2箱(24只)', '2箱(24只)', undefined],
  ['3打', '3打', '3打', '3打', undefined],
  ['5K', '5K', '5K', '5K', undefined],
  ['10-15', '10-15', '10-15', '10-15', undefined],
  ['', '', '', '', undefined],
])('reads "%s" as the code %s, the typed amount %s, the amount %s and the quantity %s', (text, ...read) => {
  expect([plainNumber(text), plainFigure(text), plainAmount(text), quantityOf(text)]).toEqual(read)
})

it.each([
  ['0.25 kg', 'kg', '0.25'],
  ['0.25KG', 'kg', '0.25'],
  ['250g', 'kg', '250g'],
  ['12 ㎡', '㎡', '12'],
  ['10％', '%', '10'],
  ['12元', '%', '12元'],
  ['12元', '', '12'],
])('"%s" in a field of "%s" is %s', (text, unit, amount) => expect(plainAmount(text, unit)).toBe(amount))

it.each([
  ['1385757.0001', '13857570001', undefined],
  ['+86 138-5757-0001', '13857570001', '13857570001'],
  ['0086 138 5757 0001', '13857570001', undefined],
  ['6222 0212 3456 7890', '6222021234567890', undefined],
])('of "%s", the digits are %s and the mobile number %s', (text, digits, mobile) => {
  expect([digitsOf(text), mobileOf(text)]).toEqual([digits, mobile])
})
