import { EthereumNode } from '../../../../../practice/ethereum/ethereum_node';
import { startEthereum } from '../../../../../practice/ethereum/start_ethereum';
import { startServer } from '../../../../../practice/servers/start_server';
import { nativeAsset } from '../../../assets/native_asset';
import { VerifiedAssets } from '../../../assets/verified_assets';
import { CoinType } from '../../../coins/coin_type';
import { startTokenWalletParts } from '../../testing/token_wallet_parts';
import { EvmWallet } from '../evm_wallet';
import { EtherscanHistorySource } from '../history/etherscan_history_source';

export const ether = nativeAsset(CoinType.ethereum);
export const { usdcOnEthereum: usdc, usdtOnEthereum: usdt } = VerifiedAssets;
export const oneEther = 10n ** 18n;

/** A real node with an indexer, and wallets over the real host services. All of it ends with the test. */
export async function startEthereumWorld() {
  const { chain, history, node } = await startEthereum();
  const { closeWithTest, controls, fileAt, services } = await startTokenWalletParts([usdt, usdc]);
  controls.clock.advance(300_000); // The chain is ahead by the blocks with which it begins.
  const indexer = { name: 'indexer', url: `${history.url}/eth/history`, chainId: null, apiKey: null };
  const walletAt = (path = '/support/wallet_1'): EvmWallet => {
    const historySource = new EtherscanHistorySource({ ...services(), endpoints: [indexer] });
    const wallet = new EvmWallet(fileAt(path), { ...services(), nodeUrl: node.url, historySource });
    closeWithTest(wallet);
    return wallet;
  };
  return {
    chain,
    node,
    history,
    ...controls,
    startNode: () => startServer(new EthereumNode(null, chain)),
    /** The wallet of this file, not open yet. */
    walletAt,
    /** A new wallet that syncs and has this much. */
    async walletWith({ wei = 0n, dollars = 0n }, path?: string): Promise<EvmWallet> {
      const wallet = walletAt(path);
      await wallet.generate();
      const address = await wallet.getAddress();
      if (wei > 0n) {
        await chain.pay(address, wei);
      }
      if (dollars > 0n) {
        await chain.mint(usdt.contract ?? '', address, dollars);
      }
      await chain.mine();
      await wallet.startSync();
      await wallet.syncNow();
      return wallet;
    },
    /** A new block, of which the wallets and the indexer know. */
    async mine(...wallets: readonly EvmWallet[]): Promise<void> {
      await chain.mine();
      controls.clock.advance(3_000);
      await Promise.all(wallets.map((wallet) => wallet.syncNow()));
    },
  };
}
