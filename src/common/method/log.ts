/** Writes a value to the debug console, records as their JSON text. */
export function writeLog(value: unknown) {
  console.log(typeof value === 'object' && value !== null ? toJson(value) : value)
}

function toJson(record: object) {
  try {
    return JSON.stringify(record)
  } catch {
    return record
  }
}
