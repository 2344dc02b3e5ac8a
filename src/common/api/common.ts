/** A province with its cities, or a city with its counties. */
export interface RegionNode {
  /** The region's id. */
  d: number
  /** Its name. */
  l: string
  c?: RegionNode[]
}
