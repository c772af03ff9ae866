import type { MoneroApi } from './monero_api';

/** Why the engine could not make or open this wallet. Null: it is fine. */
export async function walletError(api: MoneroApi, wallet: number): Promise<string | null> {
  const status = await api.call('status', wallet);
  if (status === 0) {
    return null;
  }
  const text = (await api.call('errorString', wallet)) || (await api.call('walletManagerError'));
  return text || `engine status ${status}`;
}
