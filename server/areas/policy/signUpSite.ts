/*
 * Answers a visit to the sign-up page with HTML, and takes a sign-up if a name was posted.
 * `answerSignUp` decodes the visit from the query; `writeBody` then finds the visitor, the
 * campaign and the shares whose right fits, and pushes the name to `signUps` before it renders the
 * names and the places left. A step that can't go on throws a `Refusal`, whose message becomes the
 * page.
 */
import { Refusal } from '../../endpoint'
import { people } from '../../people'
import { tenants } from '../../tenants'
import { escapeText, type Media, webPage } from '../../webPage'
import type { World } from '../../world'
import { placesUsed } from './activity'
import { findCampaign, MEETINGS, sharesIn, signUps } from './campaigns'

// Stands in for the company's page on which dealers sign up for meetings and shops.

const TITLE = '会议与开店报名'
/**
 * The form has no action, so the browser posts to the page's own address and `jsonstring` comes
 * along again.
 */
const FORM =
  '<form method="post"><input name="name" aria-label="姓名" placeholder="姓名" required maxlength="20"' +
  ' style="box-sizing:border-box;width:100%;min-height:44px;padding:0 12px;font:inherit">' +
  '<button style="width:100%;min-height:44px;margin:12px 0;font:inherit">提交报名</button></form>'

type Visit = Partial<Record<'activeId' | 'openUserId' | 'type' | 'meetingNo' | 'detailsId', string>>

/** The app encodes it twice. */
function readVisit(query: URLSearchParams): Visit {
  try {
    return JSON.parse(decodeURIComponent(query.get('jsonstring') ?? '')) ?? {}
  } catch {
    throw new Refusal(400, '链接无效')
  }
}

function findVisitor(world: World, { openUserId }: Visit) {
  for (const tenant of tenants) {
    const found = people({ world, tenant }).find(({ info }) => info.open_user_id === openUserId)
    // Without an id in the link, a person who has none either would match, so `openUserId` is
    // checked as well.
    if (found && openUserId) return { world, tenant, userId: found.info.user_id }
  }
  throw new Refusal(404, '用户不存在')
}

function writeBody(world: World, visit: Visit, name?: string): string {
  const user = findVisitor(world, visit)
  const campaign = findCampaign(user, Number(visit.activeId))
  const held = sharesIn(user, campaign).flatMap((share) => {
    const right = share.grade.rightsList.find(({ rightsType, meetingNo }) =>
      visit.type === 'meeting' ? meetingNo && meetingNo === visit.meetingNo : rightsType === 'shop',
    )
    return right ? { share, right } : []
  })
  if (!held.length) throw new Refusal(404, '权益不存在')
  const rightId = held[0]?.right.rightsId
  const chosen = held.find(({ share }) => `XD${share.id}` === visit.detailsId)
  // A function, as it is read before the sign-up and again for the page. With a `packNum` of 3 and
  // one place used it gives 2; without a chosen share it gives 0, which also hides the form.
  const placesLeft = () => (chosen ? chosen.right.packNum - placesUsed(user, chosen.share, chosen.right) : 0)
  const signedUp = () =>
    signUps(user).filter(
      (one) => one.rightId === rightId && held.some(({ share }) => share.id === one.shareId),
    )

  if (name) {
    if (!chosen || placesLeft() <= 0) throw new Refusal(1, '名额不足')
    // Names are compared across the shares held, though places are counted for the chosen one
    // alone.
    if (signedUp().some((one) => one.name === name)) throw new Refusal(1, `${name}已报名`)
    signUps(user).push({ shareId: chosen.share.id, rightId: chosen.right.rightsId, name })
  }
  const subject = MEETINGS.find((meeting) => meeting.rightId === rightId)?.meetingName ?? '5A微体验店'
  const names = signedUp().map((one) => escapeText(one.name))
  return [
    `<p>${campaign.activeName} · ${subject}</p><p>已报名：${names.join('、') || '暂无'}</p>`,
    chosen ? `<p>剩余名额：${placesLeft()}</p>` : '',
    placesLeft() > 0 ? FORM : '',
  ].join('')
}

export function answerSignUp(world: World, query: URLSearchParams, form?: URLSearchParams): Media {
  try {
    return webPage(TITLE, writeBody(world, readVisit(query), form?.get('name')?.trim()))
  } catch (error) {
    // Other errors are passed on. A refusal's text can contain the posted name, hence the
    // escaping.
    if (!(error instanceof Refusal)) throw error
    return webPage(TITLE, `<p>${escapeText(error.msg)}</p>`)
  }
}
