import DOMPurify from 'dompurify'

// Without an `alt`, a screen reader spells out the picture's address.
DOMPurify.addHook('afterSanitizeAttributes', (node) => {
  if (node.nodeName === 'IMG' && !node.hasAttribute('alt')) node.setAttribute('alt', '')
})

/** Markup from outside as it may be drawn: text, pictures, video and inline styles, nothing that runs or asks. */
export const cleanMarkup = (markup: string): string =>
  DOMPurify.sanitize(markup, {
    USE_PROFILES: { html: true },
    FORBID_TAGS: ['style', 'form', 'input', 'textarea', 'select', 'button', 'dialog'],
    FORBID_ATTR: ['id', 'name'],
    ADD_ATTR: ['playsinline', 'webkit-playsinline', 'x5-playsinline'],
  })
