/** The element that stands for the phone's screen. What lies over the pages is put here. */
export const screen = () => document.querySelector<HTMLElement>('#app') ?? document.body
