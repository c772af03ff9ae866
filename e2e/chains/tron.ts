/*
 * Starts a local Tron chain and wraps it by `accountChain`; `of` returns the same `WalletChain`
 * for whichever app asks.
 */
import { CoinType } from '#/core/coins/coin_type';
import { startTron } from '../../practice/tron/start_tron';
import { accountChain } from './account_chain';

export async function startTronChain() {
  const { chain, node, settings } = await startTron();
  const tron = accountChain({
    coin: CoinType.tron,
    payee: 'TUEZSdKsoDHQMeZwihtdoBiN46zxhGWYdH',
    chain,
    node,
    tellers: ['/wallet/broadcasthex'],
  });
  return { chain, node, settings, of: () => tron };
}
