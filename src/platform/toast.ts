import { screen } from './screen'

const TOAST_TIME = 2000

let shown: HTMLElement | undefined
let timer: ReturnType<typeof setTimeout> | undefined

export function put(className: string, text: string): HTMLElement {
  const element = document.createElement('div')
  element.className = className
  element.setAttribute('role', 'status')
  element.textContent = text
  screen().append(element)
  return element
}

export function endToast() {
  shown?.remove()
  clearTimeout(timer)
}

export function toast(text: string, { icon = 'none', duration = TOAST_TIME } = {}) {
  endToast()
  shown = put(`phone-toast ${icon}`, text)
  timer = setTimeout(endToast, duration)
}
