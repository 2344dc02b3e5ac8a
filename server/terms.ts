/*
 * Writes legal texts for a title, as a web page or as a PDF. Both forms look up the same sections
 * through sectionsOf and number them from 1, so they agree in content. A title without sections
 * gets a single sample sentence.
 */
import { pdf } from './pdf'
import { escapeText, type Media, webPage } from './webPage'

type Section = [heading: string, text: string]

/**
 * The keys are the exact titles asked for; renaming one sends its title to the contract or to the
 * sample sentence.
 */
const AGREEMENTS: Record<string, Section[]> = {
  用户协议: [
    [
      '账号',
      '您使用本人的手机号注册，并对账号下的操作负责。请妥善保管密码和短信验证码；发现他人使用您的账号时，请立即联系客服。',
    ],
    [
      '使用规则',
      '请遵守法律法规和社区公约，不发布虚假、侵权或违法的内容，不以技术手段干扰服务。违反时，我们可以删除内容、限制功能或停用账号。',
    ],
    [
      '交易',
      '商品的价格、库存和活动以提交订单时显示的为准。订单支付后成立，配送与售后按《用户购买须知》办理。',
    ],
    [
      '内容与权利',
      '您发布的内容归您所有，您同意我们在应用内展示它。应用中的商标、图片和文字归各自的权利人所有。',
    ],
    [
      '变更与终止',
      '协议有重要变更时，我们会提前七天通知您。您可以随时在“设置”中注销账号，未完成的订单和余额处理完毕后生效。',
    ],
  ],
  隐私政策: [
    [
      '我们收集的信息',
      '注册时收集手机号；下单时收集收货人、电话和地址；购买跨境商品或提现时，依法收集实名信息。',
    ],
    ['使用的目的', '这些信息只用于完成您的订单、保障账号安全和改进服务。未经您同意，我们不会用于其他目的。'],
    [
      '共享',
      '为了完成配送和付款，我们会向快递公司和支付机构提供必要的信息。除法律规定外，不会向其他人提供。',
    ],
    [
      '设备权限',
      '相机用于扫码和拍照，位置用于查找附近的门店，相册用于上传图片。您可以拒绝，其他功能不受影响。',
    ],
    [
      '您的权利',
      '您可以查询、更正和删除个人信息，也可以注销账号。对隐私有任何疑问，请联系客服，我们会在十五天内答复。',
    ],
  ],
  品质承诺: [
    ['源头', '每一位供应商都经过实地考察，原料可以追溯到产地和批次。'],
    ['检验', '入库前逐批抽检，出库前再次核对保质期和包装，检测报告可以向客服索取。'],
    ['运输', '生鲜全程冷链，易碎品加固包装。收到时有破损，拍照联系客服即可补发或退款。'],
    ['售后', '七天内可以无理由退换；质量问题由我们承担往返运费。'],
  ],
  经营规范: [
    ['价格', '按公司公布的零售价销售，不低价抛售，不擅自搭售或加价。'],
    ['渠道', '只在授权的平台和区域经营，不跨区发货，不向未授权的人供货。'],
    ['宣传', '使用公司提供的素材，不夸大功效，不承诺收益，不使用他人的肖像和商标。'],
    ['服务', '二十四小时内回复顾客，四十八小时内发货，售后不推诿。'],
    ['违规处理', '首次违规书面提醒，再次违规暂停供货，情节严重的取消授权并追究责任。'],
  ],
}

const CONTRACT: Section[] = [
  ['双方', '甲方为本公司，乙方为签署本协议的用户。乙方应以真实身份签署，并保证所提供的资料有效。'],
  ['合作内容', '乙方按甲方的规则开展推广、销售或服务；甲方提供商品、系统和必要的培训。'],
  ['费用与结算', '乙方的收益以系统中的记录为准，按月结算。应缴的税费依法由乙方承担，甲方可以代为扣缴。'],
  ['保密', '双方对合作中得知的价格、客户和经营信息保密，合作结束后两年内继续有效。'],
  [
    '期限与解除',
    '协议自签署之日起一年有效。任何一方可以提前三十天书面通知解除，已经发生的订单仍按协议履行。',
  ],
  ['争议', '发生争议时先行协商；协商不成的，由甲方所在地的人民法院管辖。'],
]

/**
 * Headings and texts go into the markup unescaped, so the sections above must not contain
 * characters such as < or &.
 */
const write = (sections: Section[]) =>
  sections
    .map(
      ([heading, text], at) =>
        `<h2 style="font-size:17px;margin:20px 0 4px">${at + 1}. ${heading}</h2><p style="margin:0">${text}</p>`,
    )
    .join('')

/**
 * The exact title goes first: 用户协议 also contains 协议 and would otherwise get the contract. 合作协议
 * falls through to CONTRACT, and 授权书 to undefined.
 */
const sectionsOf = (title: string) => AGREEMENTS[title] ?? (/协议|合同/.test(title) ? CONTRACT : undefined)
const sampleOf = (title: string) => `开发环境中“${title}”的示例。`

/** A company's agreement, a contract, or any other paper, of which only the name is known. */
export function writeTerms(title: string): Media {
  const sections = sectionsOf(title)
  // The sample sentence holds the caller's title, so unlike the fixed sections it is escaped.
  return webPage(title, sections ? write(sections) : `<p>${escapeText(sampleOf(title))}</p>`)
}

/** The same as a document. */
export function writePaper(title: string): Media {
  // Three lines per section, the first one blank to set it apart: the five sections of 用户协议 make
  // fifteen lines, sixteen with the title.
  const paragraphs = sectionsOf(title)?.flatMap(([heading, text], at) => ['', `${at + 1}. ${heading}`, text])
  return pdf([title, ...(paragraphs ?? [sampleOf(title)])])
}
