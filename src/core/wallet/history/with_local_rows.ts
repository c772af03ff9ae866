import type { WalletTransfer } from '../wallet_transfer';

/** The newest page with what the history lacks on top. What has failed stands among the others, because it stays for a day. */
export function withLocalRows(
  local: readonly WalletTransfer[],
  page: readonly WalletTransfer[],
): readonly WalletTransfer[] {
  const rows = [...page];
  const failures = local.filter(({ purpose }) => purpose === 'failed');
  for (const failure of failures) {
    const place = rows.findIndex(({ timestamp }) => timestamp <= failure.timestamp);
    rows.splice(place < 0 ? rows.length : place, 0, failure);
  }
  return [...local.filter((row) => !failures.includes(row)), ...rows];
}
