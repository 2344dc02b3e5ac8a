// Checked by `npm run types`, never run.
import { expectTypeOf } from 'vitest'
import { serverPath } from '@/common/ajax'
import type { RecasedKey } from '@/common/ajax/keyCase'
import type { Id } from '@/common/api'
import type { Services } from '@/common/services'
import { type Answers, malformed } from '../support/services'

declare module '@/common/api' {
  interface Calls {
    'GET /api/typed/note': {
      params: { noteId: Id; withText?: boolean }
      data: { noteId: number; tagList: { tagName: string }[] }
    }
    'GET /api/typed/note_external': Calls['GET /api/typed/note']
    'POST /api/typed/note': {
      params: { text: string; lineList?: { goodsId: Id }[] }
      data: number
      refusal: { left: number }
    }
    'POST /api/typed/notes': { params: { noteId: Id }[] }
  }
}

declare const { $ajax, $upload, store }: Services
declare const text: string
declare const suffix: '' | '_external'
const NOTE = '/api/typed/note'

// Paths and methods
// @ts-expect-error: everything is wrong
$ajax('/api/user/adress/lst', { nonsense: 1 }, { type: 'psot' }).done(({ data }) => data.a.b.c)
// @ts-expect-error: no such path
$ajax('/api/user/adress/list')
// @ts-expect-error: no such method
$ajax(NOTE, { text }, { type: 'psot' })
// @ts-expect-error: it is posted
$ajax('/api/user/logout')
// @ts-expect-error: it isn't posted
$ajax('/api/user/profile', {}, { type: 'post' })
// @ts-expect-error: not through the escape
$ajax(text)
$ajax(serverPath(text), { any: 1 }).done(({ data }) => expectTypeOf(data).toBeUnknown())
$ajax(`${NOTE}${suffix}`, { noteId: 1 }).done(({ data }) => data?.tagList)

// Parameters and options
// @ts-expect-error: one is needed
$ajax(NOTE)
// @ts-expect-error: those of the other method
$ajax(NOTE, { text })
// @ts-expect-error: of the wrong type
$ajax(NOTE, { noteId: 1, withText: 'yes' })
// @ts-expect-error: it may be missing
$ajax(NOTE, { noteId: store.shop?.shop_id })
const misspelt = { noteId: 1, withTxt: true }
// @ts-expect-error: unknown, also where it is no literal
$ajax(NOTE, misspelt)
// @ts-expect-error: unknown in a row
$ajax(NOTE, { text, lineList: [{ goodsId: 1, nonsense: 1 }] }, { type: 'post' })
// @ts-expect-error: it takes none
$ajax('/api/user/profile', { nonsense: 1 })
const options = { loading: true, noAlret: true }
// @ts-expect-error: no such option
$ajax('/api/user/profile', {}, options)

// A list as the body
$ajax('/api/typed/notes', [{ noteId: 1 }], { type: 'post' })
$ajax('/api/typed/notes', [{ note_id: 1 }], { type: 'post', transferParam: 'camel' })
// @ts-expect-error: a record for a list
$ajax('/api/typed/notes', { noteId: 1 }, { type: 'post' })
// @ts-expect-error: a wrong row
$ajax('/api/typed/notes', [{ id: 1 }], { type: 'post' })

// Answers
$ajax(NOTE, { noteId: '1' }).done(({ data }) => {
  // @ts-expect-error: it may be null
  data.noteId
  // @ts-expect-error: no such field
  data?.note_id
})
$ajax(NOTE, { text }, { type: 'post' })
  .done(({ data }) => expectTypeOf(data).toEqualTypeOf<number | null>())
  .fail(({ data }) => expectTypeOf(data).toEqualTypeOf<{ left: number } | undefined>())
$ajax(NOTE, { text }, { type: 'post', returnAll: true }).done(({ data }) =>
  expectTypeOf(data).toEqualTypeOf<number | { left: number } | null>(),
)

// Key case
$ajax(NOTE, { noteId: 1 }, { transfer: 'lower' }).done(({ data }) =>
  expectTypeOf(data).toEqualTypeOf<{ note_id: number; tag_list: { tag_name: string }[] } | null>(),
)
$ajax(NOTE, { note_id: 1, withText: true }, { transferParam: 'camel' })
$ajax(NOTE, { text, line_list: [{ goods_id: 1 }] }, { type: 'post', transferParam: 'camel' })
// @ts-expect-error: nothing converts it
$ajax(NOTE, { note_id: 1 })
// @ts-expect-error: it would travel as note_id
$ajax(NOTE, { noteId: 1 }, { transferParam: 'lower' })
// @ts-expect-error: of the wrong type
$ajax(NOTE, { note_id: true }, { transferParam: 'camel' })
expectTypeOf<RecasedKey<'specSkuId' | 'picURL' | 'SKU1' | '_left' | 'line2Name', 'lower'>>().toEqualTypeOf<
  'spec_sku_id' | 'pic_url' | 'SKU1' | '_left' | 'line2_name'
>()
expectTypeOf<RecasedKey<'spec_sku_id' | '_left' | 'line_2' | 'shopId', 'camel'>>().toEqualTypeOf<
  'specSkuId' | '_left' | 'line_2' | 'shopId'
>()

// Uploads
$upload('/api/cgi/file/upload', text).done(({ data }) => data?.url)
// @ts-expect-error: it takes no file
$upload('/api/user/logout', text)
// @ts-expect-error: its form is needed
$upload('/api/moment/media/upload', text)

// The store's values
store.setVal({ key: 'titleObj/title', val: text })
// @ts-expect-error: no such name
store.setVal({ key: 'hasDign', val: true })
// @ts-expect-error: the value of another name
store.setVal({ key: 'onGoshop', val: true })

// The tests' answers
;({ [NOTE]: { data: { tagList: [{}] } } }) satisfies Answers
;({ [NOTE]: { data: { tagList: malformed(3) } } }) satisfies Answers
// @ts-expect-error: malformed by mistake
;({ [NOTE]: { data: { tagList: 3 } } }) satisfies Answers
// @ts-expect-error: no such field
;({ [NOTE]: { data: { tags: [] } } }) satisfies Answers
// @ts-expect-error: no such path
;({ '/api/user/adress/list': {} }) satisfies Answers
