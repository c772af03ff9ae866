/** The name of an error's class, for log lines where its text could tell too much. */
export function errorType(error: unknown): string {
  return error instanceof Error ? error.name : typeof error;
}
