/** How full the stretch from each level to the next is, in per cent. */
export const segmentsOf = (levels: readonly { expected: number }[], current: number) =>
  levels.slice(1).map(({ expected }, index) => {
    const from = levels[index]?.expected ?? 0
    return current >= expected ? 100 : Math.max(0, ((current - from) / (expected - from)) * 100)
  })
