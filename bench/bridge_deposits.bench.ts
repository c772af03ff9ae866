import { Env } from '#/config/env';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { newPayment } from '#/core/payments/testing/new_payment';
import { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { CuratedSwapAssets } from '#/core/swaps/curated_swap_assets';
import { erc20ApproveCallData } from '#/core/wallet/accounts/erc20_call_data';
import { EvmWallet } from '#/core/wallet/evm/evm_wallet';
import { EtherscanHistorySource } from '#/core/wallet/evm/history/etherscan_history_source';
import type { TokenWalletServices } from '#/core/wallet/token_wallet_services';
import { TindralSwapDepositService } from '#/features/swap/data/bridge/ethereum/tindral_swap_deposit_service';
import { TindralDollarBridgeClient } from '#/features/swap/data/bridge/tindral_dollar_bridge_client';
import { EthereumChain } from '../practice/ethereum/ethereum_chain';
import { EthereumNode } from '../practice/ethereum/ethereum_node';
import { SwapServer } from '../practice/swaps/swap_server';
import { unheldAddress } from '../practice/swaps/unheld_address';
import type { Bench } from './bench';
import { timed } from './timed';
import { withWalletPair } from './with_wallet_pair';

const usdc = VerifiedAssets.usdcOnEthereum;
const amount = 100_000_000n;

export default [
  {
    name: 'A deposit of USDC into the dollar bridge, from the confirmation to its hash',
    unit: 'ms',
    allowed: 500,
    run: timeDeposit,
  },
] satisfies Bench[];

/** Everything is allowed before, so that no block has to come. */
async function timeDeposit(): Promise<number> {
  const chain = await EthereumChain.start();
  const swaps = new SwapServer({ chains: { ethereum: chain } });
  await swaps.start();
  let walletServices: TokenWalletServices | null = null;
  const create = (file: ConstructorParameters<typeof EvmWallet>[0], services: TokenWalletServices) => {
    walletServices = services;
    const historySource = EtherscanHistorySource.forNetwork(services, '', services.nodeUrl);
    return new EvmWallet(file, { ...services, historySource });
  };
  try {
    const { BRIDGE_ETHEREUM_ROUTER: router = '' } = swaps.settings;
    await Env.load(async () => `BRIDGE_ETHEREUM_ROUTER=${router}`);
    await swaps.advance();
    return await withWalletPair(
      { node: new EthereumNode(null, chain), tokens: [usdc], create },
      async ({ first: wallet }) => {
        await wallet.generate();
        const address = await wallet.getAddress();
        await chain.pay(address, 10n ** 18n);
        await chain.mint(usdc.contract ?? '', address, amount);
        await chain.mine();
        const data = erc20ApproveCallData(amount, router);
        await wallet.sendContractCall({ to: usdc.contract ?? '', data });
        await chain.mine();
        return timed(() => deposit(wallet, swaps, walletServices));
      },
    );
  } finally {
    await swaps.stop();
    await chain.stop();
  }
}

async function deposit(
  wallet: EvmWallet,
  { url }: SwapServer,
  services: TokenWalletServices | null,
): Promise<void> {
  const from = CuratedSwapAssets.byKey('USDC:ETH');
  const to = CuratedSwapAssets.byKey('TDUSD:ZANO');
  if (!from || !to || !services) {
    throw new Error('There is nothing to deposit.');
  }
  const sessions = new WalletSessionManager();
  sessions.begin('wallet', wallet);
  const client = new TindralDollarBridgeClient(services.http, url);
  await new TindralSwapDepositService(client, services.clock).executeDeposit({
    from,
    to,
    amount,
    exactOutput: null,
    destination: unheldAddress('ZANO'),
    spendAsset: usdc,
    acceptedBridgeValue: null,
    payment: newPayment(sessions),
  });
}
