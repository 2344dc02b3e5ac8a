/** Protected storage for credentials. `open` reads it once; after that it answers at once. */
export interface Credentials {
  open(): Promise<void>
  get(key: string): string | null
  set(key: string, value: string): void
  remove(key: string): void
}
