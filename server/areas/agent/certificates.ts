/*
 * Builds the certificate that shows a dealer's authorization, for the dealer themselves and for
 * visitors who look one up. The routes differ in how they find the dealer: by login, by
 * certificate number, or by phone within a chosen brand. They all end in toCertificate, which
 * gathers the dealer, the shop and the joining form into one answer. The lookup by brand first
 * swaps the tenant of the call, so that codes, dealers and shop are all asked for under that
 * brand.
 */
import type { AgentCertificate } from '@/common/api/agent/certificate'
import { checkCode, sendCode } from '../../codes'
import { type Area, type Call, endpoint, id, optional, Refusal, text } from '../../endpoint'
import { square } from '../../media'
import { applications } from '../../model/applications'
import { DAY, dayText, now } from '../../model/clock'
import { activeDealer, type Dealer, dealers } from '../../model/dealers'
import { findShop } from '../../model/shops'
import { qrCode } from '../../qrCode'
import { tenants } from '../../tenants'
import { answerTo } from './form'

const PURPOSE = 'certificate'
const STATEMENT =
  '本证书仅限被授权人本人使用，不得转让、涂改或出借。被授权人须遵守公司的价格与渠道政策，如有违反，公司有权收回授权。扫描下方二维码可查验真伪。'

/** The company has designed a certificate of its own for its highest level. */
const TOP_LAYOUT: AgentCertificate['showFormat'] = {
  width: 750,
  height: 1000,
  list: [
    { type: 'img', img: '/static/image/warehouse/certificate_bg.svg', x: 0, y: 0, w: 750, h: 1000 },
    { type: 'img', lei: 'logo', x: 315, y: 70, w: 120, h: 120, radius: 1 },
    { type: 'text', text: '品牌授权书', x: 375, y: 220, size: 56, color: '#daa74f', center: 1, bold: 1 },
    { type: 'text', lei: 'agentName', x: 375, y: 340, size: 44, center: 1, bold: 1 },
    { type: 'text', lei: 'imPower', x: 90, y: 440, w: 550 },
    { type: 'text', lei: 'idNum', template: `身份证号：\${text}`, x: 90, y: 590 },
    { type: 'text', lei: 'deadLine', template: `授权期限：\${text}`, x: 90, y: 640 },
    { type: 'text', lei: 'certiNum', template: `证书编号：\${text}`, x: 90, y: 690 },
    { type: 'img', lei: 'qrcode', x: 90, y: 780, w: 140, h: 140 },
    { type: 'img', lei: 'cachet', x: 520, y: 780, w: 140, h: 140, radius: 1 },
  ],
}

const brands = tenants.filter(({ config }) => ['dealer', 'agent'].includes(config.app?.purpose ?? ''))
const asksForCode = ({ config }: Call['tenant']) => config.app?.purpose === 'dealer'
/**
 * The number is derived from the user id and not stored, so a lookup computes it for one dealer
 * after another; user 2001 has SQ2001.
 */
const numberOf = ({ info }: Dealer) => `SQ${info.user_id}`

/**
 * Returns a copy of the call under the brand's tenant. Sending a code, checking it and finding the
 * dealer must all be given this copy, or they would work on the tenant the visitor came from.
 */
function atBrand(call: Call<{ companyId: number }>) {
  const tenant = brands.find(({ companyId }) => companyId === call.params.companyId)
  if (!tenant) throw new Refusal(400, '品牌不存在')
  return { ...call, tenant }
}

/**
 * Takes undefined so that callers can pass the result of a find directly; the 404 is raised here
 * for all of them.
 */
function toCertificate(call: Call<unknown>, dealer: Dealer | undefined): AgentCertificate {
  if (!dealer) throw new Refusal(404, '未找到该证书')
  const { agent, info, tie } = dealer
  const { company, cover } = findShop(call)
  // Upgrades are filed without answers, so the last application that has some is taken and not
  // simply the last one.
  const joined = applications(call).findLast(
    ({ userId, answers }) => userId === info.user_id && answers.length,
  )
  // The start is the day of joining, or today if none is recorded. The end is counted from today
  // instead: 365 days on, then the last day of that year. In March 2025 that gives 2026-12-31, but
  // on 1 January 2024, a leap year, it gives 2024-12-31.
  const since = dayText(tie?.joinedTime ?? now(call))
  // The masking below keeps the first four and the last four characters, so an 18-character number
  // shows ten stars between them. A dealer without a form gets a made-up number ending in the user
  // id.
  const idNum = joined ? answerTo(joined.answers, '身份证号') : `33010619900308${info.user_id}`
  return {
    state: agent.activated ? 1 : 0,
    agentName: agent.name,
    // Anybody may look a certificate up.
    idNum: idNum.replace(/(?<=.{4}).(?=.{4})/g, '*'),
    levelName: agent.level_name,
    companyName: company?.company_name,
    certiNum: numberOf(dealer),
    imPower: `为${company?.company_name}的${agent.level_name}，准予在授权渠道内销售本品牌全系列产品。`,
    imPowerTime: since,
    desc: STATEMENT,
    deadLine: `${since} 至 ${dayText(now(call) + 365 * DAY).slice(0, 4)}-12-31`,
    logo: cover,
    qrcode: qrCode(call, `/pages_sub/agent/book?no=${numberOf(dealer)}`),
    cachet: square('sports-medal'),
    showFormat: agent.level === 1 ? TOP_LAYOUT : null,
  }
}

export const endpoints: Area = {
  'GET /api/impower/get': endpoint({ answer: (call) => toCertificate(call, activeDealer(call)) }),
  'GET /api/impower/qrcode/get': endpoint({
    login: 'optional',
    params: { certiNum: text() },
    // Activation is not a condition here, as it is for the lookup by phone; it only shows in the
    // certificate's state, 1 or 0.
    answer: (call) =>
      toCertificate(
        call,
        dealers(call).find((one) => numberOf(one) === call.params.certiNum),
      ),
  }),
  'GET /api/company/brand': endpoint({
    login: 'optional',
    // sendCaptcha comes from the same test that decides below whether a code is checked, so the
    // page and the route agree.
    answer: () =>
      brands.map((brand) => ({
        companyId: brand.companyId,
        companyName: brand.shops[0]?.company?.company_name ?? '',
        sendCaptcha: asksForCode(brand),
      })),
  }),
  'GET /api/agent/certificate/query': endpoint({
    login: 'optional',
    params: { companyId: id(), tel: text(/^1\d{10}$/) },
    answer(call) {
      sendCode(atBrand(call), PURPOSE, call.params.tel)
      return { phone: call.params.tel }
    },
  }),
  'GET /api/agent/certificate/query/Captcha/verify': endpoint({
    login: 'optional',
    params: { companyId: id(), queryString: text(), phone: optional(text()), captcha: optional(text()) },
    answer(call) {
      const { queryString, phone = '', captcha = '' } = call.params
      const brand = atBrand(call)
      if (asksForCode(brand.tenant)) checkCode(brand, PURPOSE, phone, captcha)
      return toCertificate(
        brand,
        dealers(brand).find(({ agent, info }) => agent.activated && info.phone === queryString),
      )
    },
  }),
}
