/*
 * Turns the paths of card pages into visits of the company 'agent', none of them with a user of
 * its own.
 */
import type { Addresses } from '.'

/**
 * The inner map puts the storeCard prefix before its own names only; the two /pages_third paths
 * stand outside it, whole. %2C arrives as a comma, so bizIds reads 30000,30001, while %E4 alone
 * isn't valid UTF-8 and makes decodeURIComponent throw.
 */
const pages = [
  ...[
    'list',
    'list?whose=seller',
    'card_detail?cardId=3021',
    'card_detail?cardId=3022',
    'activity_detail?cardId=3021&activityId=3032',
    'activity_flow?cardId=3021&activityId=3032&activityState=1',
    'goods?goodsApplyType=goods&bizIds=30000%2C30001',
    'recharge?cardId=3021&rechargeEnable=1',
    'recharge?cardId=3022&rechargeEnable=0',
    'deposit?userId=3006&cardId=3021&whose=seller&nickname=%E4',
    'deposit_flow?cardId=3021',
    'card_flow?cardId=3021&whose=me',
    'card_flow?cardId=3021&whose=seller&userId=3006',
    'store_redemption?cardId=3021',
  ].map((page) => `/pages_sub/storeCard/${page}`),
  '/pages_third/card/list',
  '/pages_third/card/verification?id=300043',
]

export const addresses: Addresses = pages.map((address) => ({ address, company: 'agent' }))
