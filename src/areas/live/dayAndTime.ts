/** "12/26 20:00" of "2026-12-26 20:00:00"; empty for anything else. */
export function dayAndTime(text?: string | null, between = '/') {
  // The pattern stops after the minutes, so seconds or any other tail is ignored.
  const [, month, day, time] = text?.match(/^\d{4}-(\d\d)-(\d\d) (\d\d:\d\d)/) ?? []
  return time ? `${month}${between}${day} ${time}` : ''
}
