/*
 * Checks the rules of the application form by spoiling one valid draft in a different way per row
 * and comparing the first message told.
 */
import { expect, it } from 'vitest'
import { validate } from '@/common/method'
import { applicationRules, type Draft, emptyDraft } from './form'

/**
 * Passes every rule as it stands; a rent of "0" is allowed, unlike an area of "0".
 */
const filled: Draft = {
  ...emptyDraft(),
  shopName: '城西店',
  shopType: 'mall',
  addressProvince: '浙江省',
  addressDetail: '一层',
  area: '86.5',
  rent: '0',
  aroundBusiness: ['food'],
  aroundBrand: '青禾',
  innerPicture: ['a'],
  outerPicture: ['b'],
  aroundPicture: ['c'],
  video: ['d'],
}

// In the second row both area and rent are missing, and only the area is told.
it.each<[Partial<Draft>, string | undefined]>([
  [{}, undefined],
  [{ area: undefined, rent: '' }, '请输入门店面积'],
  [{ area: '0' }, '请输入大于0的数字'],
  [{ area: '12.345' }, '请输入正确的数字'],
  [{ area: '012' }, '请输入正确的数字'],
  [{ aroundBusiness: [] }, '请选择或输入周边经营'],
  [{ aroundBusiness: [], aroundBusinessScope: '花店' }, undefined],
  [{ video: [] }, '请上传门店周边视频'],
])('judges a form with %j: %s', async (change, message) => {
  const draft = { ...filled, ...change }
  // A refusal becomes a plain value here, so that a pass, which gives undefined, and a message can
  // be compared alike.
  expect(await validate(draft, applicationRules(draft)).catch((told) => told)).toBe(message)
})
