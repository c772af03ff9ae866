import { startServer } from '../../../../../practice/servers/start_server';
import { startTron } from '../../../../../practice/tron/start_tron';
import { TronNode } from '../../../../../practice/tron/tron_node';
import { VerifiedAssets } from '../../../assets/verified_assets';
import { startTokenWalletParts } from '../../testing/token_wallet_parts';
import { TronProxyHistorySource } from '../history/tron_proxy_history_source';
import { TronWallet } from '../tron_wallet';

export const { usdtOnTron: usdt } = VerifiedAssets;
export const oneTrx = 1_000_000n;
export const oneDollar = 1_000_000n;

/** A small chain with an indexer, and wallets over the real host services. All of it ends with the test. */
export async function startTronWorld() {
  const { chain, history, node } = await startTron();
  const { closeWithTest, controls, fileAt, services } = await startTokenWalletParts([usdt]);
  controls.clock.advance(300_000); // The chain is ahead by the blocks with which it begins.
  const walletAt = (path = '/support/wallet_1'): TronWallet => {
    const wallet = new TronWallet(fileAt(path), {
      ...services(),
      nodeUrl: node.url,
      apiKey: '',
      historySource: new TronProxyHistorySource(services().http, history.url),
    });
    closeWithTest(wallet);
    return wallet;
  };
  return {
    chain,
    node,
    history,
    ...controls,
    startNode: () => startServer(new TronNode(null, chain)),
    /** The wallet of this file, not open yet. */
    walletAt,
    /** A new wallet that syncs and has this much. */
    async walletWith({ sun = 0n, dollars = 0n }, path?: string): Promise<TronWallet> {
      const wallet = walletAt(path);
      await wallet.generate();
      const address = await wallet.getAddress();
      if (sun > 0n) {
        chain.pay(address, sun);
      }
      if (dollars > 0n) {
        chain.mint(usdt.contract ?? '', address, dollars);
      }
      await chain.mine();
      await wallet.startSync();
      await wallet.syncNow();
      return wallet;
    },
    /** New blocks, of which the wallets know. */
    async mine(wallets: readonly TronWallet[], count = 1): Promise<void> {
      await chain.mine(count);
      controls.clock.advance(3_000 * count);
      await Promise.all(wallets.map((wallet) => wallet.syncNow()));
    },
  };
}
