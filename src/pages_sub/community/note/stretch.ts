type AskStretch<Row> = (
  startIndex: number,
  pageSize: number,
) => Promise<{ data: Row[] | null; page?: { total: number } | null }>

const MORE = 5

/**
 * The held rows and the next ones. What others have written meanwhile shifts the list, so that the next stretch
 * repeats rows: then it is read from its start, or its end would never be reached.
 */
export async function withMore<Row extends { id: number }>(held: Row[], ask: AskStretch<Row>) {
  const findHeld = ({ id }: Row) => held.find((row) => row.id === id)
  const next = await ask(held.length, MORE)
  if (!next.data?.some(findHeld))
    return { rows: [...held, ...(next.data ?? [])], total: next.page?.total ?? 0 }
  const { data, page } = await ask(0, held.length + MORE)
  return { rows: data?.map((row) => findHeld(row) ?? row) ?? held, total: page?.total ?? 0 }
}
