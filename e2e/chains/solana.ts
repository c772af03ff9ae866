/*
 * Starts a local Solana chain and wraps it by `accountChain`. Lost answers include
 * `getSignatureStatuses`, because a status would tell the sender that its payment had arrived.
 */
import { unusedSolanaAddress } from '#/core/address/codecs/unused_solana_address';
import { CoinType } from '#/core/coins/coin_type';
import { startSolana } from '../../practice/solana/start_solana';
import { accountChain } from './account_chain';

export async function startSolanaChain() {
  const { chain, node, settings } = await startSolana();
  const solana = accountChain({
    coin: CoinType.solana,
    payee: unusedSolanaAddress(),
    looksForLost: true,
    chain,
    node,
    tellers: ['sendTransaction', 'getSignatureStatuses'],
  });
  return { chain, node, settings, of: () => solana };
}
