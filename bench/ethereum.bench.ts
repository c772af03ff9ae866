import { Asset } from '#/core/assets/asset';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import type { KeyFileLocation } from '#/core/keystore/key_file';
import { EvmWallet } from '#/core/wallet/evm/evm_wallet';
import { EtherscanHistorySource } from '#/core/wallet/evm/history/etherscan_history_source';
import type { TokenWalletServices } from '#/core/wallet/token_wallet_services';
import { EthereumChain } from '../practice/ethereum/ethereum_chain';
import { EthereumNode } from '../practice/ethereum/ethereum_node';
import type { Bench } from './bench';
import { timed } from './timed';
import { timeOpening, type WalletPair, withWalletPair } from './with_wallet_pair';

const ether = nativeAsset(CoinType.ethereum);
const tokenCount = 50;

export default [
  {
    name: 'An Ethereum wallet opened, with the balances of 50 tokens',
    unit: 'ms',
    allowed: 400,
    run: () => withWallets((wallets) => timeOpening(wallets, tokenCount + 1)),
  },
  {
    name: 'An Ethereum payment handed over',
    unit: 'ms',
    allowed: 300,
    run: () =>
      withWallets(async ({ chain, first }) => {
        await first.generate();
        const destination = await first.getAddress();
        await chain.pay(destination, 10n ** 18n);
        await chain.mine();
        const order = { amount: 1n, asset: ether, destination, feeRate: 2 };
        const payment = await first.buildRatePricedTransfer(order);
        return timed(() => payment.commit());
      }),
  },
] satisfies Bench[];

interface Wallets extends WalletPair<EvmWallet> {
  readonly chain: EthereumChain;
}

async function withWallets(measure: (wallets: Wallets) => Promise<number>): Promise<number> {
  const chain = await EthereumChain.start();
  const tokens = Array.from({ length: tokenCount }, (_, index) => {
    const contract = `0x${(0x1000 + index).toString(16).padStart(40, '0')}`;
    return new Asset({ id: `ethereum:${contract}`, ticker: `T${index}`, name: '', decimals: 18, contract });
  });
  const create = (file: KeyFileLocation, services: TokenWalletServices) => {
    const historySource = EtherscanHistorySource.forNetwork(services, '', services.nodeUrl);
    return new EvmWallet(file, { ...services, historySource });
  };
  try {
    return await withWalletPair({ node: new EthereumNode(null, chain), tokens, create }, (pair) =>
      measure({ ...pair, chain }),
    );
  } finally {
    await chain.stop();
  }
}
