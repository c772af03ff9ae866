/** Only the notes of transactions with such an id are shared. */
export function isSyncableTxHash(txId: string): boolean {
  return /^[0-9a-f]{64}$/.test(txId);
}
