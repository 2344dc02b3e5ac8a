/** Abroad, an iPhone's keypad for decimals has a comma and no point. In a pasted "1,000" it means something else. */
export function takeCommaAsPoint() {
  window.addEventListener('beforeinput', (event) => {
    const { target, data, cancelable, defaultPrevented } = event
    if (data !== ',' || !cancelable || defaultPrevented) return
    if (!(target instanceof Element && target.matches('[inputmode="decimal"]'))) return
    event.preventDefault()
    document.execCommand('insertText', false, '.')
  })
}
