import type { KeyFileLocation } from '#/core/keystore/key_file';
import { SolanaWallet } from '#/core/wallet/solana/solana_wallet';
import type { TokenWalletServices } from '#/core/wallet/token_wallet_services';
import type { HostLink } from '#/platform/host_link';
import { HostWebSockets } from '#/platform/web_sockets/host_web_sockets';
import { SolanaChain } from '../practice/solana/solana_chain';
import { SolanaNode } from '../practice/solana/solana_node';
import { type WalletPair, withWalletPair } from './with_wallet_pair';

interface SolanaWallets extends WalletPair<SolanaWallet> {
  readonly chain: SolanaChain;
  readonly node: SolanaNode;
}

/** Measures wallets over a running chain. */
export async function withSolanaWallets(
  measure: (wallets: SolanaWallets) => Promise<number>,
): Promise<number> {
  const chain = new SolanaChain();
  const node = new SolanaNode(null, chain);
  const create = (file: KeyFileLocation, services: TokenWalletServices, link: HostLink) =>
    new SolanaWallet(file, {
      ...services,
      webSockets: new HostWebSockets(link.services.webSockets),
      heliusApiKey: '',
      proxyRpcUrl: `${node.url}/solana/rpc`,
    });
  chain.start();
  try {
    return await withWalletPair({ node, tokens: [], create }, (pair) => measure({ ...pair, chain, node }));
  } finally {
    chain.stop();
  }
}
