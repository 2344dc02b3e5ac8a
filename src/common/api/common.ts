import type { Flag, Id } from '.'

declare module '.' {
  interface Calls {
    'GET /api/regions': { data: RegionNode[] }
    'GET /api/page/extends/fields': { params: { pageName: string }; data: ExtendField[] }
    'POST /api/cgi/file/upload': { file: true; data: UploadedFile }
    'POST /api/moment/media/upload': {
      file: true
      params: { media: 'image' | 'video' }
      data: { originUrl?: string; thumbUrl?: string; cover?: string; url?: string }
    }
    'POST /api/radar/action': { params: Partial<LaunchQuery> & VisitRecord & { shop_id: Id }; changes: false }
    'POST /api/common/attach/submit': { params: { bizType: string; scene: string; attach: string } }
    'POST /api/v1.0/tracking/endpoint': { params: { userContent: object; records: object[] }; changes: false }
  }
}

/** A province with its cities, or a city with its counties. */
export interface RegionNode {
  /** The region's id. */
  d: number
  /** Its name. */
  l: string
  c?: RegionNode[]
}

/** The launch parameters: those of the last link that led into the app. */
export interface LaunchQuery {
  _firstData: boolean
  t_share: string | number
  invite_code: string
  force: string | boolean
  source: string
  attach: string
  /** Replaces the build's platform code in requests. */
  header: string
  scene: string
  templateId: string
  ddl: string
  /** Where a link or the user has led, and not the server. */
  shopId: string | number
  /** Only after a reload, until the shop is there: the one that the server had picked. */
  pickedShop?: string
}

export interface VisitRecord {
  type: string
  times: number
  shop_id?: Id
  goods_id?: Id
  live_id?: Id
  pre_id?: Id
}

export interface UploadedFile {
  /** The stored address. */
  url: string
  /** Where the file can be seen. */
  encryUrl?: string
}

/** A field that the company has added to a page. */
export interface ExtendField {
  /** The key of its value. */
  fieldName: string
  /** Its label. */
  frontFieldName?: string
  /** "option" is one of `ranges`. */
  frontType?: 'option' | 'date' | 'date_time' | 'string' | 'image' | (string & {})
  /** The title of its group. */
  category?: string
  visible?: Flag
  required?: Flag
  ranges?: { name: string; value?: string | number }[] | null
  /** `min` and `max` bound the length of a text or of a list of pictures. */
  limited?: { min?: number | null; max?: number | null; dateBegin?: string; dateEnd?: string } | null
}
