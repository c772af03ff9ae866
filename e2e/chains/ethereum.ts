/*
 * Starts a local Ethereum chain and wraps it by `accountChain`, which asks the chain itself for
 * balances; only the answer to `eth_sendRawTransaction` can be lost.
 */
import { CoinType } from '#/core/coins/coin_type';
import { startEthereum } from '../../practice/ethereum/start_ethereum';
import { accountChain } from './account_chain';

export async function startEthereumChain() {
  const { chain, node, settings } = await startEthereum();
  const ethereum = accountChain({
    coin: CoinType.ethereum,
    payee: '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed',
    chain,
    node,
    tellers: ['eth_sendRawTransaction'],
  });
  return { chain, node, settings, of: () => ethereum };
}
