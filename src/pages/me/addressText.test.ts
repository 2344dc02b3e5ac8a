/*
 * Checks how one pasted text is split into a name, a phone, regions and a street, and when a piece
 * of text counts as a name. A row gives a text and the complete result, with the regions looked up
 * in the server's tree. They come back under the names of that tree even where the text shortens
 * them, as 浙江 becomes 浙江省. A part that the text does not settle is an empty string.
 */
import { expect, it, test } from 'vitest'
import { regionTree } from '../../../server/regions'
import { checkName, splitAddressText } from './addressText'

const phone = '13800138001'
/**
 * Rows that spread home and then give a detail replace just the street.
 */
const home = { province: '浙江省', city: '杭州市', area: '西湖区', detail: '文三路478号' }

// A region is filled in only where the text settles it. 昆山市 leads to one city, so 苏州市 is added;
// 鼓楼区 is found in several, so city and area stay empty and the words remain in detail. An
// extension moves into the street: 13800138001-1234 gives 文三路478号[1234], once even if the street
// bears it already, and the name loses it. Without a street it is dropped, while -301室 is no
// extension and stays as text. A loose 万科城 goes to the street, whereas 小雅 behind 收货人 is a name.
test.each([
  ['one line', `林晓晴 ${phone} 浙江省杭州市西湖区文三路478号`, { name: '林晓晴', phone, ...home }],
  ['no gaps', `林晓晴${phone}浙江省杭州市西湖区文三路478号`, { name: '林晓晴', phone, ...home }],
  ['short names', `浙江 杭州 西湖区 文三路478号，林晓晴，138-0013-8001`, { name: '林晓晴', phone, ...home }],
  [
    'labels and a postcode',
    `收货人：林晓晴\r\n手机号码：+86 ${phone}\r\n所在地区：浙江省 杭州市 西湖区\r\n详细地址：文三路478号, 310012`,
    { name: '林晓晴', phone, ...home },
  ],
  [
    'the text that the list copies',
    `姓名：林晓晴\r\n手机号：${phone}\r\n收货地址：浙江省杭州市西湖区 \r\n详细地址：文三路478号`,
    { name: '林晓晴', phone, ...home },
  ],
  [
    'a municipality, and a road named after a city',
    `王先生 ${phone} 上海市黄浦区北京东路1号`,
    { name: '王先生', phone, province: '上海市', city: '上海市', area: '黄浦区', detail: '北京东路1号' },
  ],
  [
    'a municipality named twice',
    `北京 北京市 朝阳区 建国路88号`,
    { name: '', phone: '', province: '北京市', city: '北京市', area: '朝阳区', detail: '建国路88号' },
  ],
  [
    'a county that leaves its city out',
    `江苏省昆山市玉山镇前进路1号 李雷`,
    {
      name: '李雷',
      phone: '',
      province: '江苏省',
      city: '苏州市',
      area: '昆山市',
      detail: '玉山镇前进路1号',
    },
  ],
  [
    'a county that several cities have',
    `江苏省鼓楼区中山路1号`,
    { name: '', phone: '', province: '江苏省', city: '', area: '', detail: '鼓楼区中山路1号' },
  ],
  [
    'a city that begins like a province',
    `吉林市船营区解放中路1号 李雷`,
    { name: '李雷', phone: '', province: '吉林省', city: '吉林市', area: '船营区', detail: '解放中路1号' },
  ],
  [
    'a county that begins like its city',
    `香港特别行政区九龙城区太子道西1号`,
    {
      name: '',
      phone: '',
      province: '香港特别行政区',
      city: '九龙',
      area: '九龙城区',
      detail: '太子道西1号',
    },
  ],
  [
    'a county after the city that it begins like',
    `湖南长沙长沙县开元东路1号`,
    { name: '', phone: '', province: '湖南省', city: '长沙市', area: '长沙县', detail: '开元东路1号' },
  ],
  [
    'a county that begins like a province',
    `河北区中山路1号`,
    { name: '', phone: '', province: '天津市', city: '天津市', area: '河北区', detail: '中山路1号' },
  ],
  [
    'a name that holds a province',
    `张海南 ${phone} 文三路478号`,
    { name: '张海南', phone, province: '', city: '', area: '', detail: '文三路478号' },
  ],
  [
    'a number of Hong Kong',
    `陈大文 +852 9123 4567 香港特别行政区`,
    { name: '陈大文', phone: '91234567', province: '香港特别行政区', city: '', area: '', detail: '' },
  ],
  [
    'a phone and a street alone',
    `${phone} 文三路478号`,
    { name: '', phone, province: '', city: '', area: '', detail: '文三路478号' },
  ],
  [
    'a building that could be a name',
    `${phone} 浙江省杭州市西湖区文三路478号 万科城`,
    { name: '', phone, ...home, detail: '文三路478号 万科城' },
  ],
  [
    'a double family name behind the address',
    `浙江省杭州市西湖区文三路478号 欧阳娜娜 ${phone}`,
    { name: '欧阳娜娜', phone, ...home },
  ],
  [
    "a label of the receiver's phone, and wide digits",
    `地址：浙江省杭州市西湖区文三路４７８号\n联系人电话：１３８００１３８００１\n联系人：林晓晴`,
    { name: '林晓晴', phone, ...home },
  ],
  [
    'a building alone behind the regions',
    `${phone} 浙江省杭州市西湖区 万达`,
    { name: '', phone, ...home, detail: '万达' },
  ],
  [
    'a labelled name beside a building',
    `地址：浙江省杭州市西湖区 华润万家 文三路478号，收货人 小雅${phone}`,
    { name: '小雅', phone, ...home, detail: '华润万家 文三路478号' },
  ],
  [
    'a label without a name',
    `收货人：\n手机号：${phone}\n地址：浙江省杭州市西湖区文三路478号`,
    { name: '', phone, ...home },
  ],
  [
    'a number with an extension',
    `林晓晴 ${phone}-1234 浙江省杭州市西湖区文三路478号`,
    { name: '林晓晴', phone, ...home, detail: '文三路478号[1234]' },
  ],
  [
    'an extension that name and street bear already',
    `林晓晴[1234]，${phone}转1234，浙江省杭州市西湖区文三路478号[1234]`,
    { name: '林晓晴', phone, ...home, detail: '文三路478号[1234]' },
  ],
  [
    'an extension without a street',
    `林晓晴[123] ${phone}-123 浙江省杭州市西湖区`,
    { name: '林晓晴', phone, ...home, detail: '' },
  ],
  [
    'a room behind the number',
    `浙江省杭州市西湖区文三路478号 ${phone}-301室`,
    { name: '', phone, ...home, detail: '文三路478号 -301室' },
  ],
  [
    'an autonomous region in short',
    `李雷内蒙古赤峰市红山区哈达街1号`,
    {
      name: '李雷',
      phone: '',
      province: '内蒙古自治区',
      city: '赤峰市',
      area: '红山区',
      detail: '哈达街1号',
    },
  ],
  [
    'a county whose city has no name of its own',
    `重庆市县云阳县滨江路1号`,
    { name: '', phone: '', province: '重庆市', city: '县', area: '云阳县', detail: '滨江路1号' },
  ],
  [
    'a street that begins like that city',
    `无锡市县前街1号`,
    { name: '', phone: '', province: '江苏省', city: '无锡市', area: '', detail: '县前街1号' },
  ],
  [
    'such a street in the province of that city',
    `重庆市县府路1号`,
    { name: '', phone: '', province: '重庆市', city: '', area: '', detail: '县府路1号' },
  ],
  ['nothing', ' ，\n', undefined],
])('splits %s', (_, text, parts) => {
  // A text of nothing but separators gives undefined as a whole, not an object of empty strings,
  // so a caller has to expect both.
  expect(splitAddressText(text, regionTree)).toEqual(parts)
})

it('knows names by their first character, their length or a salutation', () => {
  // A refused name comes back as an empty string. 王 alone is too short and 林晓晴晴晴, with five
  // characters, is too long, while 欧阳先生 passes with four. 小雅 is as long as 李雷 but is refused here,
  // although splitAddressText accepts it behind a label.
  const names = ['欧阳先生', '李雷', '王', '林晓晴晴晴', '小雅', '']
  expect(names.map(checkName)).toEqual(['欧阳先生', '李雷', '', '', '', ''])
})
