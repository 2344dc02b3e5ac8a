import './layer.css'
import { screen } from '../screen'

const SHOWN = 5000

/** Lets a notification down from the top of the screen; resolves with whether the user tapped it. */
export function showNotification({ title, content }: { title: string; content: string }): Promise<boolean> {
  const banner = document.createElement('button')
  banner.type = 'button'
  banner.className = 'phone-notification'
  const head = document.createElement('strong')
  head.textContent = title
  banner.append(head, content)
  screen().append(banner)
  return new Promise((resolve) => {
    const finish = (tapped: boolean) => {
      banner.remove()
      resolve(tapped)
    }
    banner.addEventListener('click', () => finish(true))
    setTimeout(finish, SHOWN, false)
  })
}
