const PART = /.+?(?:省|市|自治区|自治州|县|区)/g

type Place = Partial<Record<'province' | 'city' | 'county' | 'detail', string | null>>

export const placeText = (place?: Place | null) =>
  [place?.province, place?.city, place?.county, place?.detail].join('')

/** The province, city and county that an address begins with, as far as it names them. */
export function splitAddress(address: string) {
  const [province = '', city = '', county = ''] = address.match(PART) ?? []
  return { province, city, county }
}
