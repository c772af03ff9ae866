/** Several have ";" between them. */
export function firstTxId(txIds: string): string {
  return txIds.split(';')[0]?.trim() ?? '';
}
