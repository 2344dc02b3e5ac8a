export interface Viewport {
  /**
   * Calls back each time one of the elements crosses the threshold while part of it can be seen.
   * Returns the function that ends the watch.
   */
  observe(elements: Element[], threshold: number, seen: (element: Element) => void): () => void
}
