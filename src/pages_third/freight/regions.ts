/*
 * Holds which provinces and cities are ticked, and turns taps into a set of ids. Ids are compared
 * as text, whatever type they came in. The taps ask the `is…` methods for the present state and
 * then write through `fill` and `hold`, which keep a province and its cities from being held
 * together.
 */
import type { RegionNode } from '@/common/api/common'

const idOf = ({ d }: RegionNode) => String(d)
const citiesOf = ({ c }: RegionNode) => c?.map(idOf) ?? []

export const toNames = (provinces: readonly RegionNode[]) =>
  new Map(provinces.flatMap((province) => [province, ...(province.c ?? [])]).map((one) => [idOf(one), one.l]))

/** The regions ticked in one showing. A whole province is held as its own id, never as its cities. */
export class RegionChoice {
  readonly chosen: Set<string>
  readonly unavailable: Set<string>

  /**
   * The unavailable ids must be set first, since the filter on the chosen ones reads them.
   */
  constructor(chosen: readonly unknown[], unavailable: readonly unknown[]) {
    this.unavailable = new Set(unavailable.map(String))
    this.chosen = new Set(chosen.map(String).filter((id) => !this.unavailable.has(id)))
  }

  /** Of the province, or of one of its cities. */
  isUnavailable(province: RegionNode, city?: RegionNode): boolean {
    // A city is also unavailable with its province, and a province once each of its cities is. The
    // length is tested because `every` holds for an empty list, which would block a province
    // without cities.
    const ids = city ? [idOf(city)] : citiesOf(province)
    return (
      this.unavailable.has(idOf(province)) || (ids.length > 0 && ids.every((id) => this.unavailable.has(id)))
    )
  }

  /**
   * A city counts as chosen when its whole province is, though its own id isn't in the set.
   */
  isChosen(province: RegionNode, city = province): boolean {
    return this.chosen.has(idOf(province)) || this.chosen.has(idOf(city))
  }

  isPartlyChosen(province: RegionNode): boolean {
    return !this.isChosen(province) && citiesOf(province).some((id) => this.chosen.has(id))
  }

  /**
   * A province with some cities chosen is enough here, so the next tap on all clears instead of
   * filling up.
   */
  isComplete(provinces: readonly RegionNode[]): boolean {
    return provinces.every((one) => this.isUnavailable(one) || this.isChosen(one) || this.isPartlyChosen(one))
  }

  tapProvince(province: RegionNode) {
    if (this.isUnavailable(province)) return
    if (this.isChosen(province) || this.isPartlyChosen(province)) this.hold(province, [])
    else this.fill(province)
  }

  tapCity(province: RegionNode, city: RegionNode) {
    if (this.isUnavailable(province, city)) return
    // Turns over the tapped city and keeps the others as they are: with 10 whole, of 11, 12 and
    // 13, a tap on 12 leaves 11 and 13.
    const isHeld = (one: RegionNode) => this.isChosen(province, one) !== (one === city)
    this.hold(province, province.c?.filter(isHeld).map(idOf) ?? [])
  }

  tapAll(provinces: readonly RegionNode[]) {
    if (this.isComplete(provinces)) return this.chosen.clear()
    for (const province of provinces) if (!this.isUnavailable(province)) this.fill(province)
  }

  toIds(): string[] {
    return [...this.chosen].sort((one, other) => Number(one) - Number(other))
  }

  private fill(province: RegionNode) {
    // Without cities, `hold` would have nothing to add, so the province is added directly.
    if (!province.c?.length) this.chosen.add(idOf(province))
    else
      this.hold(
        province,
        citiesOf(province).filter((id) => !this.unavailable.has(id)),
      )
  }

  /** Of the province, just these cities are chosen from now on. */
  private hold(province: RegionNode, cities: string[]) {
    const all = citiesOf(province)
    // Both forms go first, so that no old city id stays beside the province's.
    for (const id of [idOf(province), ...all]) this.chosen.delete(id)
    // Without the test for more than 0, clearing a province that has no cities would choose it
    // again, as 0 equals 0. An unavailable city keeps the counts apart, so such a province is held
    // by its cities.
    const isWhole = cities.length > 0 && cities.length === all.length
    for (const id of isWhole ? [idOf(province)] : cities) this.chosen.add(id)
  }
}
