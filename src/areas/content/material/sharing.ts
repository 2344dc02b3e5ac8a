/*
 * Takes a material out of the app: into the phone's album, to the WeChat timeline or to a friend.
 * Both actions ask for the login first. Unless a friend gets a link card, the text is then copied
 * and the picture addresses are collected, with goods pictures turned into posters. What was
 * collected decides whether pictures are saved or handed to WeChat, and what the closing hint
 * claims. Saving waits until the collecting is over, so a failed poster leaves no half-saved
 * material.
 */
import type VAuth from '@/areas/account/vAuth.vue'
import { getGoodsDetail } from '@/areas/goods/getGoodsDetail'
import { sellingShopId } from '@/areas/goods/sellingShop'
import { shareLink } from '@/areas/share/links'
import { getPosterBase } from '@/areas/share/poster/base'
import type { PosterData } from '@/areas/share/poster/types'
import type VShare from '@/areas/share/vShare.vue'
import type { Material, MaterialPicture } from '@/common/api/content/materials'
import { pageAddress } from '@/common/method/url'
import { type Services, useApp } from '@/common/services'
import { type Steps, useAction } from '@/components/action/action'
import type VModal from '@/components/dialog/vModal.vue'
import type { Placed } from '@/components/page/placed'
import { platform } from '@/platform'
import type { ShareInfo } from '@/platform/pages'
import type { ShareContent } from '@/platform/sharing'
import { recordShare, sendCard } from '../shareCard'
import { isGoodsPicture, picturesOf } from './rows'

interface SharingHost {
  auth: Placed<typeof VAuth>
  sheet: Placed<typeof VShare>
  modal: Placed<typeof VModal>
  /** What a link card of the material says. */
  cardOf(material: Material): ShareInfo | undefined
  /** A native player would lie above the dialogs while its video is saved. */
  showPlayer(isShown: boolean): void
}

const HINT_KNOWN = 'knowdownload'

/**
 * What `prepare` really got done, so that the hint claims no failed copy and no skipped picture.
 */
interface Taken {
  isCopied: boolean
  pictures: string[]
}

/** What the user finds on the phone once a material has been saved. */
const hintOf = ({ type }: Material, { isCopied, pictures }: Taken) =>
  [
    isCopied && '分享文案已自动复制',
    pictures.length && `图片已保存至手机${platform.album.name}`,
    type === 'video' && `视频已保存至手机${platform.album.name}`,
  ]
    .filter(Boolean)
    .join('，')

/** The picture names the shop of whoever made the material. The goods is sold by the user's. */
async function getGoodsPoster(
  services: Services,
  { good_id: goods_id = '' }: MaterialPicture,
): Promise<PosterData> {
  const { store, CONFIG } = services
  const goods = await getGoodsDetail({ goods_id, shop_id: sellingShopId({}, store) }, services).promise()
  // Worked out again now that the goods is here, since the request for it had just the store to go
  // by. The poster's base and its link share this pair.
  const subject = { goods_id, shop_id: sellingShopId(goods, store) ?? '' }
  const base = await getPosterBase(services, 'goods', subject)
  return {
    ...base,
    bgimg: base.bgimg.slice(0, 1),
    cover: goods.head?.[0]?.pic_thumb,
    price: goods._poster_price,
    origin_price: goods._poster_origin_price,
    title: goods.goods_name,
    biao: goods._poster_label,
    link: `${CONFIG.shareWebUrl}#${shareLink(store, { url: pageAddress('/pages/goods/detail', subject) })}`,
  }
}

/** What WeChat is handed. */
function toContent(
  { type, content, video, article }: Material,
  picture?: string,
): Omit<ShareContent, 'scene'> {
  if (picture) return { type: 'image', imageUrl: picture }
  if (type === 'video') return { type: 'video', mediaUrl: video?.url }
  if (type === 'article')
    return { type: 'web', href: article?.url, imageUrl: article?.image_url, title: article?.title }
  // An image material whose pictures gave no address ends here too and goes out as its text.
  return { type: 'text', summary: content ?? '' }
}

/** The three ways in which a material leaves the app. One runs at a time. */
export function useMaterialSharing({ auth, sheet, modal, cardOf, showPlayer }: SharingHost) {
  const services = useApp()
  const { toast } = platform.feedback

  async function toPicture(picture: MaterialPicture) {
    if (!isGoodsPicture(picture)) return picture.pic_origin
    const posters = await sheet.value?.getPost(() => getGoodsPoster(services, picture)).promise()
    // Without a sheet or a poster the whole sharing ends here, before a picture is saved. The text
    // may have been copied by then.
    return posters?.[0] ?? Promise.reject()
  }

  // A failed copy is told and answered with false instead of thrown, so the pictures still go out.
  async function copy(text: string): Promise<boolean> {
    try {
      await platform.device.copy(text)
      return true
    } catch {
      toast('复制失败')
      return false
    }
  }

  /** Copies the text and gives the pictures, those of goods as posters. */
  async function prepare(material: Material): Promise<Taken> {
    const isCopied = !!material.content && (await copy(material.content))
    const pictures: string[] = []
    // Going one by one keeps the material's order: a plain `a` followed by a goods picture gives
    // `a` and then the poster. A picture without an address is left out.
    for (const picture of picturesOf(material)) {
      const address = await toPicture(picture)
      if (address) pictures.push(address)
    }
    return { isCopied, pictures }
  }

  async function save({ moment_id }: Material, { pictures, isCopied }: Taken) {
    // Nobody learns when the user has saved them by hand.
    if (platform.album.isByHand('picture')) recordShare(services, moment_id)
    await auth.value?.savePhoto(pictures, isCopied).promise()
  }

  async function tellDownloaded({ ask }: Steps, hint: string) {
    if (!hint) return toast('该素材没有可保存的内容')
    if (platform.storage.get(HINT_KNOWN)) return toast('素材已复制', { icon: 'success' })
    await ask(modal.value?.show({ content: hint, confirmText: '不再提示', cancelText: '取消' }), {
      busy: true,
    })
    platform.storage.set(HINT_KNOWN, 1)
  }

  async function download(steps: Steps, material: Material) {
    // Stays outside the `try`, as the player is still untouched while this can fail.
    const taken = await prepare(material)
    try {
      if (taken.pictures.length) await save(material, taken)
      if (material.type === 'video') {
        showPlayer(false)
        await auth.value?.saveVideo(material.video?.url ?? '').promise()
      }
      // Comes after the saving, so a failure there skips it, and before the hint, so the answer to
      // that dialog doesn't matter to the record.
      recordShare(services, material.moment_id)
      await tellDownloaded(steps, hintOf(material, taken))
    } finally {
      showPlayer(true)
    }
  }

  async function post({ ask }: Steps, material: Material, scene: ShareContent['scene']) {
    const taken = await prepare(material)
    const { pictures } = taken
    // WeChat takes one picture, and a browser hands it none: the others are posted from the album.
    const isFromAlbum = pictures.length > (platform.device.hasApp('wechat') ? 1 : 0)
    // With WeChat there, two pictures go by the album (2 > 1) and a single one is handed over (1 >
    // 1 fails). Without it a single one is saved too (1 > 0), while a text or a video has no
    // pictures and is shared directly (0 > 0 fails).
    if (isFromAlbum) await save(material, taken)
    recordShare(services, material.moment_id)
    if (!isFromAlbum) return ask(platform.sharing.share({ scene, ...toContent(material, pictures[0]) }))
    const content = hintOf(material, taken)
    await ask(modal.value?.show({ content, confirmText: '打开微信', cancelText: '取消' }))
    platform.device.openUrl('weixin://')
  }

  const openShareCircle = useAction(async (steps, material: Material, isDownload?: boolean) => {
    await steps.ask(auth.value?.getLogin(true))
    await (isDownload ? download(steps, material) : post(steps, material, 'timeline'))
  })

  const openShareFriend = useAction(
    async (steps, material: Material) => {
      await steps.ask(auth.value?.getLogin(true))
      // Recorded before it is known what the friend gets. `post` records again, so a picture sent
      // to a friend makes two records.
      recordShare(services, material.moment_id)
      if (await steps.ask(sheet.value?.showOwer())) return post(steps, material, 'session')
      // Has to be over before `cardOf` runs, so that the card is made with the shop loaded.
      await services.store.getShop()
      await steps.ask(sendCard(services, cardOf(material) ?? {}))
    },
    { excludes: openShareCircle },
  )

  return { openShareCircle, openShareFriend }
}
