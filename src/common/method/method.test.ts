/*
 * Runs the utilities as callers import them from the index, readScanSn from its own module, and
 * the members that need services through fresh ones. The clock is faked for each test:
 * count-downs, polls and limited tasks move on only when a test advances it, so a promise that
 * waits for a timer has to be started first, then the clock moved, then the result awaited.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { freshServices } from '../../../tests/support/services'
import {
  ceil,
  compareTime,
  compareVersion,
  copyTelPhone,
  encrypt,
  exCountDownTime,
  get_new_url,
  getIsBright,
  getParmsUrl,
  getTimeByNum,
  merge,
  parse_url,
  requestControl,
  round,
  testBankCard,
  testChinese,
  testEmail,
  testIdCard,
  testMoney,
  testPhone,
  trim,
  type ValidationRule,
  validate,
} from '.'
import { readScanSn } from './scan'

// Date is faked along with the timers, so code that measures by the wall clock moves with them.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

describe('the named tests', () => {
  // Values are read as text: 12 is as good as "12", and undefined is tested as "", which testMoney
  // refuses and testChinese accepts. The phone with a line break at its end is refused because $
  // without the m flag matches only at the very end.
  it.each([
    [
      testMoney,
      ['0', '0.5', '0.05', '0.00', 12, '12.34'],
      ['00.5', '01', '1.234', '5.', '.5', '', undefined],
    ],
    [testPhone, ['13800000000'], ['23800000000', '1380000000', '13800000000\n']],
    [testIdCard, ['11010519491231002X', '110105491231002x'], ['110105194913310021', '110105491231002']],
    [testBankCard, ['62220212345678'], ['02220212345678', '6222021234567']],
    [
      testEmail,
      ['a.b@mail.example.com', 'a-b+c@my-shop.example.com'],
      ['a..b@example.com', 'a@example', '-a@example.com', 'a@example-.com'],
    ],
    [
      testChinese,
      ['', '王芳', '陈䶮', '王㛃', '李𬀩', '阿依古丽·买买提', '阿依古丽•买买提'],
      ['·王', '王·', '王Fang', '王 芳'],
    ],
  ])('%# accept and refuse whole values', (test, accepted, refused) => {
    // Comparing the filtered list with an empty one makes a failure name the values that went
    // wrong.
    expect(accepted.filter((value) => !test(value))).toEqual([])
    expect(refused.filter((value) => test(value))).toEqual([])
  })
})

describe('validate', () => {
  // Turns both endings into a value that a table can hold: "passes", or the reason of the
  // rejection.
  const outcome = (value: unknown, ...rules: ValidationRule[]) =>
    validate({ field: value }, { field: rules }).then(
      () => 'passes',
      (message) => message,
    )

  // An empty value is refused only when it is required, and 0 isn't empty. "9" passes a max of 10
  // though as text it sorts after "10", so numeric texts are compared as numbers. With a type, the
  // length counts: 11 characters exceed 10, and one item is fewer than 2.
  it.each<[unknown, ValidationRule, string]>([
    ['', { regexp: 'testPhone' }, 'passes'],
    ['', { regexp: 'testPhone', required: true }, 'refused'],
    [0, { required: true }, 'passes'],
    ['123', { regexp: 'testPhone' }, 'refused'],
    ['123', { regexp: 'constructor' }, 'refused'],
    [-5, { min: 0 }, 'passes'],
    ['12', { max: 10 }, 'refused'],
    ['9', { max: 10 }, 'passes'],
    ['word', { min: 1, max: 10 }, 'passes'],
    ['elevenchars', { type: 'string', max: 10 }, 'refused'],
    [[1], { type: 'array', min: 2 }, 'refused'],
    ['a', { validator: () => 'its own text' }, 'its own text'],
    ['a', { validator: () => false }, 'refused'],
  ])('%j with %j %s', async (value, rule, expected) => {
    // Each rule gets this message, so "its own text" also shows that a text returned by a
    // validator wins over msg.
    expect(await outcome(value, { ...rule, msg: 'refused' })).toBe(expected)
  })

  it('reports the first failure in the order of a list of fields', async () => {
    const rules = [
      { key: 'b', val: [{ required: true }, { required: true, msg: 'second' }] },
      { key: 'a', val: [{ required: true, msg: 'third' }] },
    ]
    // Both fields are missing. The first rule of b fails first and has no msg, so the reason is
    // undefined, neither "second" nor "third".
    await expect(validate({}, rules)).rejects.toBeUndefined()
    await expect(validate({ b: 1 }, rules)).rejects.toBe('third')
  })
})

describe('records', () => {
  it('merge one level deep, and only with the flag', () => {
    const first = { a: { b: { c: 1 }, d: 1 }, list: [1] }
    const second = { a: { b: { e: 1 } }, list: [2] }
    // Under a, d survives, but b is replaced whole, being a level deeper. Lists aren't plain
    // records, so the later one wins.
    expect(merge(true, first, second)).toEqual({ a: { b: { e: 1 }, d: 1 }, list: [2] })
    // Only a leading true is the flag. At the end it adds no keys, and a is the second source's
    // own object.
    expect(merge(first, second, true).a).toBe(second.a)
    expect(first).toEqual({ a: { b: { c: 1 }, d: 1 }, list: [1] })
  })

  it('merge without reaching a prototype', () => {
    // JSON.parse makes "__proto__" an own key, which an object literal wouldn't, so there is
    // something for merge to drop.
    const sent = JSON.parse('{"__proto__":{"bad":1},"a":{"__proto__":{"bad":1}},"constructor":{"b":1}}')
    const merged = merge(true, { a: {} }, sent)
    expect(merged.bad).toBeUndefined()
    expect(merged.a.bad).toBeUndefined()
    // Before the key is set, reading it on the result finds the inherited Object function. That is
    // no plain record, so it adds nothing to the merged one.
    expect(merged.constructor).toEqual({ b: 1 })
  })
})

describe('links', () => {
  // The last of two equal names wins, a plus stays a plus, and a value with broken
  // percent-encoding is kept as it came.
  it.each([
    ['', {}],
    ['a=1&b', { a: '1', b: '' }],
    ['/p?a=1&a=%E4%BD%A0+%26', { a: '你+&' }],
    ['/p?a=100%&code=QUI=', { a: '100%', code: 'QUI=' }],
  ])('parse_url reads %s', (link, query) => {
    expect(parse_url(link)).toEqual(query)
  })

  // An undefined parameter is left out, while 0 is written. A link that is encoded as a whole is
  // decoded first, but an encoded value inside a link stays encoded, and the a=1 within it isn't
  // replaced.
  it.each([
    ['/p?a=1&b=2', { b: 3, c: 4 }, '/p?a=1&b=3&c=4'],
    ['/p', {}, '/p?'],
    ['/p?constructor=1', { a: undefined, b: 0 }, '/p?constructor=1&b=0'],
    [encodeURIComponent('https://shop/p?a=1'), { b: 2 }, 'https://shop/p?a=1&b=2'],
    ['/p?next=/q?x=1&a=1', { a: 2 }, '/p?next=/q?x=1&a=2'],
    ['/p?next=%2Fq%3Fx%3D1%26a%3D1', { a: 2 }, '/p?next=%2Fq%3Fx%3D1%26a%3D1&a=2'],
  ])('getParmsUrl of %s with %j', (link, params, expected) => {
    expect(getParmsUrl(link, params)).toBe(expected)
  })
})

// In the first link the second sn belongs to the value of from, so AB12 is read. "AB%2" makes
// decodeURIComponent throw, which gives undefined. A short link yields what follows its last
// slash, and a bare text must consist of letters and digits.
it.each([
  ['https://shop/pages_sub/fake/index?sn=AB12&from=security-code?sn=9', 'AB12'],
  ['https://shop/security-code?sn=AB%2012', 'AB 12'],
  ['https://shop/security-code?sn=AB%2', undefined],
  ['https://shop/app/s?c=7', '7'],
  ['https://shop/C.aspx?Code=8', '8'],
  ['https://short.example/x/9', '9'],
  ['AB12', 'AB12'],
  ['AB-12', undefined],
  ['', undefined],
])('the code scanned as "%s" is %s', (text, code) => {
  expect(readScanSn(text, 'short.example')).toBe(code)
})

it('a build without a short-link host takes no foreign link for a code', () => {
  // Every text includes an empty one, so without the check of the host this would give "9".
  expect(readScanSn('https://elsewhere/9', '')).toBeUndefined()
})

describe('numbers, versions and colours', () => {
  it('rounds halves upward and cuts without rounding', () => {
    expect([round(1.005, 2), round(-2.5), round(12.3456, 3)]).toEqual([1.01, -2, 12.346])
    // 0.1 + 0.2 - 0.3 leaves about 5.6e-17, whose text has an exponent and so counts as 0. The
    // minus of -1.5 doesn't match the pattern, which gives 0 too.
    expect([ceil(1.999), ceil('3'), ceil(-1.5), ceil(0.1 + 0.2 - 0.3)]).toEqual([1.99, 3, 0, 0])
  })

  it('compares versions by number', () => {
    expect(compareVersion('1.2', '1.10')).toBe(-1)
    expect(compareVersion('2.0.0', '2')).toBe(0)
    // "x" parses to NaN, which counts as no difference; the third part then decides, 1 against a
    // missing 0.
    expect(compareVersion('2.x.1', '2.0')).toBe(1)
  })

  it('trims a text and leaves any other value as it is', () => {
    expect([' 张三 ', 0, null].map(trim)).toEqual(['张三', 0, null])
  })

  it("takes a login's code out of the browser's address", () => {
    // The name invite_code ends in "code" as well, and must stay, as must the hash.
    history.replaceState(null, '', '/?code=1&invite_code=2#/pages/index')
    expect(get_new_url()).toBe(`${location.origin}/?invite_code=2#/pages/index`)
  })

  it('hides the middle of a text', () => {
    // 11 characters less 3 and 4 leave 4 to hide. With a head and tail that cover the whole text,
    // nothing is hidden.
    expect(encrypt('13812345678', 3, 4)).toBe('138****5678')
    expect(encrypt('1234', 3, 4)).toBe('1234')
    expect(encrypt('abc', 1, 0)).toBe('a**')
  })

  it('knows dark colours', () => {
    // True means dark. A text without six hexadecimal digits gives false.
    expect(['#ffffff', '#000000', '#FF5000', '', '#fff'].map(getIsBright)).toEqual([
      false,
      true,
      true,
      false,
      false,
    ])
  })
})

describe('time', () => {
  it('splits days off above 24 hours', () => {
    expect(getTimeByNum(25 * 3600 + 61)).toEqual({ d: '01', h: '01', m: '01', s: '01' })
    // Exactly 24 hours are still shown as hours; a day is split off only beyond that.
    expect(getTimeByNum(24 * 3600)).toEqual({ d: '00', h: '24', m: '00', s: '00' })
    expect(getTimeByNum(25 * 3600 + 61, true, true)).toEqual({ d: 0, h: 25, m: 1, s: 1 })
  })

  it('compares date texts', () => {
    // -1 means that the first is later, the reverse of compareVersion's sign.
    expect(compareTime('2024-05-01 10:00:00', '2024/05/01 09:00:00')).toBe(-1)
    expect(compareTime('2024-05-01', '2024-05-02')).toBe(1)
    expect(compareTime('soon', '2024-05-02')).toBe(0)
  })

  it('counts down by the wall clock and ends once', () => {
    const runFn = vi.fn()
    const callback = vi.fn()
    const countDown = exCountDownTime({ time: 3, runFn, callback })
    expect(runFn.mock.calls).toEqual([[3]])
    vi.advanceTimersByTime(3000)
    // It ticks more than once a second, so a whole second can be reported twice.
    expect(runFn.mock.calls.flat()).toEqual([3, 2, 2, 1, 1, 0])
    expect(callback.mock.calls).toEqual([[3]])
    expect(countDown.stop()).toBeUndefined()
    expect(callback).toHaveBeenCalledOnce()
  })

  it('begins with its full time, also when the clock moves on meanwhile', () => {
    // The first reading is 0 and later ones are 1, as if a millisecond passed during the start;
    // cut to whole seconds, the remainder would show 59.
    const now = vi.spyOn(Date, 'now').mockReturnValueOnce(0).mockReturnValue(1)
    const runFn = vi.fn()
    exCountDownTime({ time: 60, runFn })
    now.mockRestore()
    expect(runFn.mock.calls).toEqual([[60]])
  })

  it('stops silently, also from within a tick', () => {
    const callback = vi.fn()
    const countDown = exCountDownTime({
      time: 9,
      // The first call comes before countDown is assigned. With 9 left, the comparison keeps it
      // from being touched, which would throw.
      runFn: (left) => left < 8 && countDown.stop(true),
      callback,
    })
    vi.advanceTimersByTime(20000)
    expect(callback).not.toHaveBeenCalled()
    expect(vi.getTimerCount()).toBe(0)
  })

  it('a count-down of nothing ends before its handle is there', () => {
    const runFn = vi.fn()
    const callback = vi.fn()
    exCountDownTime({ runFn, callback })
    expect(callback).toHaveBeenCalledWith(0)
    expect(runFn).not.toHaveBeenCalled()
  })
})

describe('requestControl', () => {
  it('keeps to its limit, in order, whatever fails', async () => {
    const running = new Set<number>()
    const started: number[] = []
    let most = 0
    // Items 0 and 1 start together. Item 1 fails at 10 ms and its worker takes item 2, then item 3
    // at 20 ms, so no more than two overlap.
    const done = requestControl([30, 10, 10, 20], 2, async (length, index) => {
      started.push(index)
      running.add(index)
      most = Math.max(most, running.size)
      await new Promise((resolve) => setTimeout(resolve, length))
      running.delete(index)
      if (index === 1) throw new Error('refused')
    })
    await vi.runAllTimersAsync()
    await done
    expect(started).toEqual([0, 1, 2, 3])
    expect(most).toBe(2)
  })

  it('resolves at once without items', async () => {
    // Without items no worker starts, so the rejecting task is never called.
    await requestControl([], 0, () => Promise.reject())
  })
})

describe('the members that need services', () => {
  it('polls until a try succeeds, under the loading layer', async () => {
    const { services } = freshServices()
    // The loading layer is looked up when a poll starts, so replacing it here takes effect. The
    // handle must be truthy, or hide wouldn't be called.
    services.loading = { ...services.loading, show: vi.fn(() => ({})), hide: vi.fn() }
    const requestFn = vi
      .fn()
      .mockRejectedValueOnce(undefined)
      .mockRejectedValueOnce({})
      .mockResolvedValue('paid')
    const result = services.METHOD.requestPolling({ requestFn, loading: true })
    expect(services.loading.show).toHaveBeenCalledWith({ mask: true, holdsBack: true })
    // Tries begin at 0, 500 and 1000 ms, so the third is one millisecond away.
    await vi.advanceTimersByTimeAsync(999)
    expect(requestFn).toHaveBeenCalledTimes(2)
    await vi.advanceTimersByTimeAsync(1)
    expect(await result).toBe('paid')
    expect(services.loading.hide).toHaveBeenCalledOnce()
  })

  it('gives a poll up on "fail", after its last try and when it is cleared', async () => {
    const { requestPolling } = freshServices().services.METHOD
    const refused = vi.fn().mockRejectedValue('fail')
    await expect(requestPolling({ requestFn: refused })).rejects.toBeUndefined()
    expect(refused).toHaveBeenCalledOnce()

    const waiting = vi.fn().mockRejectedValue('waiting')
    // The expectation is attached before the clock moves, so the rejection never goes unhandled.
    const worn = expect(requestPolling({ requestFn: waiting, requestTimes: 3 })).rejects.toBeUndefined()
    const cleared = requestPolling({ requestFn: waiting, returnAll: true })
    // The first try has already begun and still counts: three tries above and this one make the
    // four below.
    cleared.clear()
    const ended = expect(cleared.promise).rejects.toBeUndefined()
    await vi.runAllTimersAsync()
    await Promise.all([worn, ended])
    expect(waiting).toHaveBeenCalledTimes(4)
  })

  it('calls a single number at once, asks among several, and leaves a masked one', async () => {
    const { device, feedback } = freshServices()
    await copyTelPhone('电话 010-12345678')
    expect(device.call).toHaveBeenLastCalledWith('010-12345678')
    feedback.actionSheet.mockResolvedValueOnce(1)
    await copyTelPhone('13800000000或13900000000')
    expect(feedback.actionSheet).toHaveBeenCalledWith(['拨打：13800000000', '拨打：13900000000'])
    expect(device.call).toHaveBeenLastCalledWith('13900000000')
    // The single prepared answer is used up. This time the sheet's answer picks no number, so
    // nothing is called.
    await copyTelPhone('13800000000或13900000000')
    await copyTelPhone('138****0000')
    expect(device.call).toHaveBeenCalledTimes(2)
  })

  it('logs nothing in an online build', () => {
    // The local name shadows the global console, which therefore has to be reached through
    // globalThis.
    const console = vi.spyOn(globalThis.console, 'log').mockImplementation(() => {})
    freshServices({ config: { isOnline: true } }).services.METHOD.log('a')
    freshServices({ config: { isOnline: false } }).services.METHOD.log({ a: 1 })
    expect(console.mock.calls).toEqual([['{"a":1}']])
  })
})
