/*
 * Holds two fixed lists, postal addresses and points on a map, in the types that the pickers
 * declare. Both are plain module-level arrays, so all importers share the same objects and would
 * see each other's changes.
 */
import type { MapPoint, PostalAddress } from '../pickers'

/** The address book and the map of the pretended phone. */
export const postalAddresses: PostalAddress[] = [
  {
    name: '林晓雨',
    phone: '13800138000',
    province: '广东省',
    city: '深圳市',
    county: '南山区',
    detail: '科苑路15号科兴科学园B座1203',
  },
  {
    name: '陈志远',
    phone: '13900139000',
    province: '浙江省',
    city: '杭州市',
    county: '西湖区',
    detail: '文三路478号华星时代广场A座502',
  },
  {
    name: '王佳宁',
    phone: '13700137000',
    province: '上海市',
    city: '上海市',
    county: '徐汇区',
    detail: '漕溪北路88号圣爱大厦16楼',
  },
]

/**
 * Decimal degrees, north and east positive. The first point has the street number that the first
 * postal address names.
 */
export const mapPoints: MapPoint[] = [
  {
    name: '科兴科学园',
    address: '广东省深圳市南山区科苑路15号',
    latitude: 22.54879,
    longitude: 113.94393,
  },
  { name: '天河城', address: '广东省广州市天河区天河路208号', latitude: 23.13226, longitude: 113.32247 },
  { name: '西湖文化广场', address: '浙江省杭州市拱墅区中山北路', latitude: 30.27692, longitude: 120.16266 },
  { name: '徐家汇美罗城', address: '上海市徐汇区肇嘉浜路1111号', latitude: 31.19337, longitude: 121.43967 },
]
