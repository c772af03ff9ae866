export const maxPinFailures = 10;

export function formatPinAttempts(failures: number): string {
  return JSON.stringify({ version: 1, failures });
}

/** The stored count of failures. Throws for a text that this app doesn't write. */
export function parsePinAttempts(text: string | null): number {
  if (text === null) {
    return 0;
  }
  const { version, failures }: Record<string, unknown> = JSON.parse(text);
  if (version !== 1 || !isCount(failures)) {
    throw new Error('Invalid PIN attempt state');
  }
  return failures;
}

function isCount(value: unknown): value is number {
  return Number.isInteger(value) && Number(value) >= 0 && Number(value) <= maxPinFailures;
}
