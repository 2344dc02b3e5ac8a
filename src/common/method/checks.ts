/** What must hold, and what the user is told when it doesn't. */
export type Check = [holds: unknown, message: string]

export const firstFault = (checks: Check[]) => checks.find(([holds]) => !holds)?.[1]
