/** Accepts the known words, separated by blanks. */
const words =
  (...known: string[]) =>
  (text: string) =>
    text.split(' ').every((word) => !word || known.includes(word))

/** What the tab bar's properties may say; anything else is warned of in development. */
export const looks = {
  cmainClass: words(
    'grey',
    'tran',
    'center',
    'm_tabbar_bubble',
    'gold',
    'black',
    'tabright',
    'no_pb',
    'bgtran',
  ),
  subClass: words('no_pb', 'no_bottom', 'center'),
  activeClass: words('m_cmain'),
  activeBDClass: words('m_bmain'),
  className: words('medium'),
  showStyle: words('scroll', 'collapse'),
}
