import { screen } from '../screen'

/** What is left to see of an app that has been closed. */
export function showQuit() {
  const cover = document.createElement('button')
  cover.type = 'button'
  cover.textContent = '应用已退出，点按重新打开'
  cover.style.cssText = 'position:fixed;inset:0;z-index:4000;width:100%;color:#fff;background:#111'
  cover.addEventListener('click', () => window.location.reload())
  screen().append(cover)
}
