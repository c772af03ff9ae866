import { CoinType } from '../coins/coin_type';
import { WalletRecord } from '../registry/wallet_record';

/** What a wallet's id alone tells about it. Null for an id that the app doesn't give. */
export function recordOfId(id: string): WalletRecord | null {
  const [first = '', second = ''] = id.split('_');
  // A coin's only wallet, from the time before there was a list. Nobody asked then whether its phrase was written down.
  const isOld = first === 'primary';
  const coin = CoinType.byName(isOld ? second : first);
  const createdAt = isOld ? 0 : Number(second || Number.NaN);
  return coin && Number.isSafeInteger(createdAt)
    ? new WalletRecord({ id, coin, displayName: '', createdAt, backupConfirmed: isOld })
    : null;
}
