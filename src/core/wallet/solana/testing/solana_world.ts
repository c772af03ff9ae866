import { startServer } from '../../../../../practice/servers/start_server';
import { SolanaNode } from '../../../../../practice/solana/solana_node';
import { startSolana } from '../../../../../practice/solana/start_solana';
import { nativeAsset } from '../../../assets/native_asset';
import { VerifiedAssets } from '../../../assets/verified_assets';
import { CoinType } from '../../../coins/coin_type';
import { startTokenWalletParts } from '../../testing/token_wallet_parts';
import { SolanaWallet } from '../solana_wallet';

export const sol = nativeAsset(CoinType.solana);
export const { usdcOnSolana: usdc } = VerifiedAssets;
export const oneSol = 10n ** 9n;

/** A running chain with its nodes, and wallets over the real host services. All of it ends with the test. */
export async function startSolanaWorld() {
  const { chain, helius, node } = await startSolana();
  const { closeWithTest, controls, fileAt, services } = await startTokenWalletParts([usdc]);
  const { clock } = controls;
  const walletAt = (path = '/support/wallet_1', { proxyRpcUrl = '' } = {}): SolanaWallet => {
    const wallet = new SolanaWallet(fileAt(path), {
      ...services(),
      clock: { now: () => clock.now(), elapsed: () => clock.elapsed() + performance.now() },
      nodeUrl: node.url,
      heliusApiKey: '',
      proxyRpcUrl,
    });
    closeWithTest(wallet);
    return wallet;
  };
  return {
    chain,
    node,
    helius,
    heliusUrl: `${helius.url}/solana/rpc`,
    ...controls,
    startNode: () => startServer(new SolanaNode(null, chain)),
    /** The wallet of this file, not open yet. */
    walletAt,
    /** A new wallet that syncs and has this much. */
    async walletWith({ lamports = 0n, dollars = 0n }, ...at: Parameters<typeof walletAt>) {
      const wallet = walletAt(...at);
      await wallet.generate();
      const address = await wallet.getAddress();
      if (lamports > 0n) {
        chain.pay(address, lamports);
      }
      if (dollars > 0n) {
        await chain.mint(usdc.contract ?? '', address, dollars);
      }
      await wallet.startSync();
      await wallet.syncNow();
      return wallet;
    },
  };
}
