/*
 * Mounts the attachment page on a hand-over in storage and checks adding, removing and opening
 * files. The page writes each change back to that hand-over, so the tests read the outcome there:
 * readHandOver leaves it in place, takeHandOver removes it. Uploads are answered by a stub.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import Attach from './attach.vue'
import { type AttachmentHandOver, readHandOver, takeHandOver } from './utils/attachments'

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

const MB = 1024 * 1024
const FIELD = { formId: 3, recordId: '31', fieldKey: 'invoices' }
/**
 * Each file weighs 1 MB, which keeps the sums easy, and its metaSign, such as of.pdf, tells later
 * which file was removed.
 */
const file = (ext: string, url = `https://files.test/a${ext}`) => ({
  fileName: 'a',
  ext,
  url,
  size: MB,
  metaSign: `of${ext}`,
})

/**
 * The hand-over must be in storage before the page is mounted. The upload stub returns the file's
 * name as its sign, so a metaSign in the result shows which picture it came from.
 */
async function open(given: Partial<AttachmentHandOver>) {
  const fresh = freshServices({
    token: 'token',
    stored: { attach_data: { ...FIELD, sign: 'sign', attach: [], status: 'origin', ...given } },
    answers: {
      '/api/object/upload': ({ file: name }) => ({
        data: {
          object_metadata: { name, type: 'png', size: 1, url: `https://files.test/${name}` },
          sign: name,
        },
      }),
    },
  })
  const mounted = mountComponent(Attach, fresh.services)
  await pass()
  return { ...fresh, ...mounted }
}

// One file of 1 MB is already there, so a maximum of one file or of 1 MB in all is used up before
// anything is picked. The choice of sources must then not even open.
it.each([
  [{ sign: '' }, '签名获取异常，请重新获取'],
  [{ attachConfig: { maxNum: 1, maxAllSize: MB } }, '附件数量不能超过1'],
  [{ attachConfig: { maxAllSize: MB } }, '附件总大小不能超过1024.0KB'],
  [{ where: 'detail_item' as const }, '查看状态下不可操作'],
])('adds nothing with %j', async (given, message) => {
  const { feedback, element } = await open({ attach: [file('.pdf')], ...given })
  await tapText('添加')
  expect(feedback.toast).toHaveBeenCalledWith(message, { duration: 3000 })
  expect(element.textContent).not.toContain('上传图片')
})

it('uploads the pictures before one that is too large, for this field alone', async () => {
  const { pickers, feedback } = await open({ attachConfig: { maxSize: 5 * MB, maxNum: 3 } })
  // The first picture is exactly at the limit and passes; the second is over it and stops the run,
  // so the third is not uploaded although it is small.
  const picked = { 'one.final.png': 5 * MB, 'two.png': 6 * MB, 'three.png': 1 }
  pickers.images.mockResolvedValue(Object.entries(picked).map(([name, size]) => ({ name, path: name, size })))
  await tapText('添加')
  await tapText('上传图片')
  expect(pickers.images).toHaveBeenCalledWith(expect.objectContaining({ count: 3 }))
  expect(feedback.toast).toHaveBeenCalledWith('图片大小不能超过5.0MB', { duration: 3000 })

  // Each of these differs from the field in one part, and none may get the hand-over. Asking in
  // vain must not remove it either, as the right field still takes it afterwards.
  const others = [{ formId: 4 }, { recordId: '32' }, { recordId: undefined }, { rowMark: 'a' }]
  for (const other of [...others, { fieldKey: 'papers' }])
    expect(takeHandOver({ ...FIELD, ...other })).toBeUndefined()
  // The name ends at the first dot and the extension starts at the last: one.final.png becomes one
  // and .png.
  expect(takeHandOver(FIELD)).toMatchObject({
    status: 'changed',
    attach: [{ fileName: 'one', ext: '.png', metaSign: 'one.final.png' }],
  })
  // It can be taken only once.
  expect(readHandOver()).toBeUndefined()
})

it('uploads no more than fits beside what is there', async () => {
  const { pickers, feedback } = await open({ attach: [file('.pdf')], attachConfig: { maxAllSize: 3 * MB } })
  pickers.images.mockResolvedValue(
    ['a.png', 'b.png', 'c.png'].map((name) => ({ name, path: name, size: MB })),
  )
  await tapText('添加')
  await tapText('上传图片')
  expect(feedback.toast).toHaveBeenCalledWith('附件总大小不能超过3.0MB', { duration: 3000 })
  // With 1 MB there and 3 MB allowed, two of the three pictures fit. The first a is the PDF that
  // was there before.
  expect(readHandOver()?.attach.map(({ fileName }) => fileName)).toEqual(['a', 'a', 'b'])
})

it('takes out the ticked files, and stops selecting with the last', async () => {
  const { sent, element } = await open({ attach: [file('.pdf'), file('.bmp')] })
  for (const text of ['选择', 'a.bmp', '删除', '确定']) await tapText(text)
  // The signs of removed files are collected beside the remaining list, and the second removal
  // adds to them.
  expect(readHandOver()).toMatchObject({ attach: [file('.pdf')], removed: ['of.bmp'] })

  // Selecting is still on after the first removal, so 选择 isn't tapped again. When no file is left
  // it ends, and the bar offers only 添加.
  for (const text of ['a.pdf', '删除', '确定']) await tapText(text)
  expect(element.querySelector('.bottom-bar')?.textContent?.trim()).toBe('添加')
  expect(readHandOver()).toMatchObject({ attach: [], removed: ['of.bmp', 'of.pdf'] })
  // The edit may still be given up.
  expect(sent.filter(({ method }) => /post/i.test(method))).toEqual([])
})

it('opens pictures, films and documents, but only from the web', async () => {
  // The capital extension must still count as a picture. The .bmp opens nothing, and neither does
  // the document whose address isn't a web one; the PDF goes to the device and the film to the web
  // view page.
  const attach = [file('.JPG'), file('.bmp'), file('.doc', 'javascript:alert(1)'), file('.pdf'), file('.mp4')]
  const { device, pickers, pages, services } = await open({ attach, where: 'detail_item' })
  for (const { ext } of attach) await tapText(`a${ext}`)
  expect(pickers.previewImages.mock.calls).toEqual([[['https://files.test/a.JPG']]])
  expect(device.openUrl.mock.calls).toEqual([['https://files.test/a.pdf']])
  expect(pages.navigateTo.mock.calls).toEqual([['/pages/home/webview?src=https%3A%2F%2Ffiles.test%2Fa.mp4']])
  // Another user may have uploaded it.
  expect(services.isTrusted('https://files.test/a.mp4')).toBe(false)
})
