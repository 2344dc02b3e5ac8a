/** Cuts a text into what looks like a phone number and what lies between. */
export const toRuns = (text: string) =>
  text.split(/([\d+-]{7,})/).map((run, at) => ({ text: run, isNumber: at % 2 === 1 }))
