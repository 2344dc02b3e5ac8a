export interface Viewport {
  /**
   * Calls back each time one of the elements crosses the threshold while part of it can be seen.
   * Returns the function that ends the watch.
   */
  observe(elements: Element[], threshold: number, seen: (element: Element) => void): () => void
}

export const viewport: Viewport = {
  observe(elements, threshold, seen) {
    const observer = new IntersectionObserver(
      (reports) => {
        for (const report of reports) if (report.intersectionRatio > 0) seen(report.target)
      },
      { threshold },
    )
    for (const element of elements) observer.observe(element)
    return () => observer.disconnect()
  },
}
