/*
 * Builds the uPlot options for an area chart of one series, with the position of a category in its
 * list as its x value. At most seven categories are in view, beginning with the last ones, and the
 * y axis runs exactly from the first to the last of six computed marks. uPlot draws line, area and
 * axes; a draw hook then writes the values over them. Axis labels and written values both follow
 * the current x scale, so they stay right when the view moves.
 */
import type uPlot from 'uplot'
import { numberFilter } from '@/common/filters/count'

/** More categories than these scroll. */
export const IN_VIEW = 7
const DIVISIONS = 5
const FONT_SIZE = 11
const LABEL_GAP = 8
const PAPER = '#FFFFFF'

/**
 * Categories and values belong together by position; null is a day without a value.
 */
export interface ChartSeries {
  name: string
  categories: string[]
  values: (number | null)[]
}

export interface ChartLook {
  width: number
  height: number
  /** Of the line, as "red, green, blue". */
  rgb: string
  ink: string
  fontFamily: string
}

/** The first category in view at the right end, where the chart begins; 0 if it doesn't scroll. */
export const lastStart = (count: number) => Math.max(count - IN_VIEW, 0)

/** Each category stands in the middle of its column. */
export const viewFrom = (start: number, count: number) => ({
  min: start - 0.5,
  max: start - 0.5 + Math.min(count, IN_VIEW),
})

/** Whole, round marks that span zero and every value. */
export function valueMarks(values: (number | null)[]): number[] {
  const known = values.filter((value) => value !== null)
  // Zero takes part on both sides, which keeps it on the axis and gives an empty series the range
  // 0 to 0.
  const [least, most] = [Math.min(0, ...known), Math.max(0, ...known)]
  // Tries steps 1 to 6 and 8, then 10 to 60 and 80, and so on, and takes the first whose five
  // divisions reach the top. For 0 to 1280, a step of 200 ends at 1000, so 300 is taken and the
  // marks end at 1500. A NaN among the values would never satisfy the test.
  for (let size = 1; ; size *= 10)
    for (const step of [1, 2, 3, 4, 5, 6, 8].map((digit) => digit * size)) {
      // Rounding down to a multiple of the step keeps zero among the marks. For -30 to 40, step 10
      // runs from -30 to only 20, while step 20 starts at -40 and reaches 60.
      const first = Math.floor(least / step) * step
      if (first + DIVISIONS * step >= most)
        return Array.from({ length: DIVISIONS + 1 }, (_, at) => first + at * step)
    }
}

/**
 * A zero is shown as 0; only a missing value becomes "-".
 */
export const tooltipText = ({ name, categories, values }: ChartSeries, at: number) =>
  `${categories[at]} ${name}:${values[at] ?? '-'}`

/** Seven dates fit side by side only without their year. */
const shortLabel = (category = '') => category.replace(/^\d{4}[-/](?=\d+[-/]\d+$)/, '')

/**
 * The bounds lie half a column outside the categories: with eight of them the view is 0.5 to 7.5,
 * which leaves out 0 and takes in 1 to 7.
 */
const isInView = ({ scales: { x } }: uPlot, at: number) => at >= (x?.min ?? 0) && at <= (x?.max ?? 0)

function drawValues(plot: uPlot, { values }: ChartSeries, { ink, fontFamily }: ChartLook) {
  const { ctx } = plot
  ctx.save()
  // Positions are asked for in canvas pixels, so font, rim and gap have to be multiplied by the
  // pixel ratio too.
  ctx.font = `${FONT_SIZE * devicePixelRatio}px ${fontFamily}`
  Object.assign(ctx, { fillStyle: ink, textAlign: 'center', textBaseline: 'bottom' })
  // A rim keeps a value legible where the line runs through it.
  Object.assign(ctx, { strokeStyle: PAPER, lineWidth: 3 * devicePixelRatio, lineJoin: 'round' })
  // A dash pattern left over on the canvas would break up the rim.
  ctx.setLineDash([])
  for (const [at, value] of values.entries()) {
    // Without this check, values scrolled out of view would be written beside the plot.
    if (value === null || !isInView(plot, at)) continue
    const above = plot.valToPos(value, 'y', true) - (LABEL_GAP / 2) * devicePixelRatio
    const label = [numberFilter(value), plot.valToPos(at, 'x', true), above] as const
    // The rim goes first, or it would cover the digits.
    ctx.strokeText(...label)
    ctx.fillText(...label)
  }
  ctx.restore()
}

function gradient({ ctx, bbox }: uPlot, rgb: string) {
  const fill = ctx.createLinearGradient(0, bbox.top, 0, bbox.top + bbox.height)
  fill.addColorStop(0, `rgba(${rgb}, 0.35)`)
  fill.addColorStop(1, `rgba(${rgb}, 0.02)`)
  return fill
}

/** An area under a line, scrolled to its right end. */
export function chartOptions(
  series: ChartSeries,
  look: ChartLook,
  paths?: uPlot.Series.PathBuilder,
): uPlot.Options {
  const { categories, values } = series
  const { width, height, rgb } = look
  const start = lastStart(categories.length)
  const marks = valueMarks(values)
  const axis: uPlot.Axis = {
    font: `${FONT_SIZE}px ${look.fontFamily}`,
    stroke: look.ink,
    gap: LABEL_GAP,
    ticks: { show: false },
    border: { show: true, stroke: '#efefef', width: 1 },
    grid: { stroke: '#eee', width: 1, dash: [5, 5].map((length) => length * devicePixelRatio) },
  }
  // The width of the y axis is estimated at half the font size per character: five characters make
  // 5 × 11 × 0.5 = 27.5 pixels.
  const longestMark = Math.max(...marks.map((mark) => numberFilter(mark).length))
  return {
    width,
    height,
    padding: [40, 20, start ? 10 : 40, 20],
    cursor: { show: false },
    legend: { show: false },
    scales: {
      x: { time: false, ...viewFrom(start, categories.length), range: (_, min, max) => [min, max] },
      y: { range: [marks[0] ?? 0, marks.at(-1) ?? 0] },
    },
    axes: [
      {
        ...axis,
        size: 32,
        space: 1,
        // Worked out from the scale at each drawing, so the labels move along with the view.
        splits: (plot) => [...categories.keys()].filter((at) => isInView(plot, at)),
        values: (_, splits) => splits.map((at) => shortLabel(categories[at])),
      },
      {
        ...axis,
        size: longestMark * FONT_SIZE * 0.5,
        space: 1,
        splits: marks,
        values: marks.map((mark) => numberFilter(mark)),
      },
    ],
    series: [
      {},
      {
        paths,
        stroke: `rgb(${rgb})`,
        width: 2,
        // A function, because the gradient needs the plot's box, which is known only once the
        // chart is laid out.
        fill: (plot) => gradient(plot, rgb),
        points: { show: true, size: 7, width: 1.5, fill: PAPER },
      },
    ],
    hooks: { draw: [(plot) => drawValues(plot, series, look)] },
  }
}
