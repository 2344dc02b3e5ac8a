// As it loads, uPlot hands the browser's language to Intl, which throws on a tag such as "en-US@posix".
try {
  Intl.getCanonicalLocales(navigator.language)
} catch {
  Object.defineProperty(navigator, 'language', { value: 'zh-CN' })
}
