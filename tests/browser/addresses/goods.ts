import type { Addresses } from '.'

export const addresses: Addresses = ['/pages/goods/detail?goods_id=10000']
