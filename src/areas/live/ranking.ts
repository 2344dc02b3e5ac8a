/** Ranks the rows as they come. Equal counts share a rank: 1, 2, 2, 4. */
export function withRanks<Row extends { num: number }>(rows?: readonly Row[] | null) {
  let rank = 0
  return (rows ?? []).map((row, at, all) => {
    if (!at || row.num !== all[at - 1]?.num) rank = at + 1
    return { ...row, _index: rank }
  })
}
