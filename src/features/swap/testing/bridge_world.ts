/*
 * Builds the surroundings for tests of bridge deposits. startBridge runs the host and the swap
 * services on the given chains, and its appOf wires the app's bridge classes around one wallet.
 * The Ethereum and TRON variants first start a chain, then the bridge on it, and add a wallet with
 * funds. What runs on is ended through onTestFinished, so all of this has to be called inside a
 * running test.
 */
import { onTestFinished } from 'vitest';
import { newPayment } from '#/core/payments/testing/new_payment';
import { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { swapFormattingAsset } from '#/core/swaps/swap_formatting_asset';
import { knownAsset } from '#/core/swaps/testing/known_asset';
import { oneEther, startEthereumWorld, usdc } from '#/core/wallet/evm/testing/ethereum_world';
import type { LifecycleWallet } from '#/core/wallet/lifecycle_wallet';
import { oneTrx, startTronWorld } from '#/core/wallet/tron/testing/tron_world';
import type { DeviceClock } from '#/platform/clock/device_clock';
import { startPracticeHost } from '../../../../host/engines/zano/testing/practice_host';
import { startSwaps } from '../../../../practice/swaps/start_swaps';
import type { PayingChains } from '../../../../practice/swaps/swap_side';
import { unheldAddress } from '../../../../practice/swaps/unheld_address';
import { TindralSwapDepositService } from '../data/bridge/ethereum/tindral_swap_deposit_service';
import { TindralDollarBridgeRepository } from '../data/bridge/repository/tindral_dollar_bridge_repository';
import { TindralDollarBridgeClient } from '../data/bridge/tindral_dollar_bridge_client';
import { TindralSwapTronDepositService } from '../data/bridge/tron/tindral_swap_tron_deposit_service';
import { ExecuteBridgeDeposit } from '../domain/use_cases/execute_bridge_deposit';
import { loadSettings } from './load_settings';

/**
 * With six decimals, so 100_000n * oneDollar is 100_000_000_000 units.
 */
export const oneDollar = 1_000_000n;
/** For tests with several chains. */
export const patience = 120_000;

export interface DepositOrder {
  readonly from: string;
  readonly to: string;
  readonly amount: bigint;
  /**
   * Left out, it is passed on as null.
   */
  readonly exactOutput?: bigint | null;
}

/** The practice bridge on these chains and on Zano's. It ends with the test. */
export async function startBridge(chains: PayingChains) {
  const host = await startPracticeHost();
  // Registered at once, so the host also stops when a later step of the setup throws.
  onTestFinished(() => host.stop());
  const { settings, swaps } = await startSwaps(chains);
  swaps.follow(host.dataFolder);
  await loadSettings(settings);
  // Chosen once for each bridge, so the deposits of all its wallets go to the same address.
  const payee = unheldAddress('ZANO');
  return {
    host,
    swaps,
    /** Gets what is deposited. */
    payee,
    /** What the app has while this wallet is open. */
    appOf(wallet: LifecycleWallet, clock: DeviceClock) {
      // A manager of its own instead of the locator's, so several wallets can each have their app
      // on the same bridge.
      const sessions = new WalletSessionManager();
      sessions.begin('wallet_1', wallet);
      const payment = newPayment(sessions);
      const client = new TindralDollarBridgeClient(host.http, swaps.url);
      // Asks the session on each call instead of keeping the wallet, so the services see the one
      // that is open at that moment.
      const openWallet = () => sessions.wallet;
      const tron = new TindralSwapTronDepositService(client, { clock, openWallet });
      const ethereum = new TindralSwapDepositService(client, clock);
      const execute = new ExecuteBridgeDeposit({ ethereum, tron });
      // Hands the repository just the estimate, so it needn't know the TRON service.
      const estimateTronDeposit = (amount: bigint) => tron.estimate(amount);
      return {
        bridge: new TindralDollarBridgeRepository(client, { clock, openWallet, estimateTronDeposit }),
        // Fills in what stays the same for each deposit, such as the payee and this wallet's
        // payment, so that an order names only the assets and amounts.
        deposit: ({ amount, exactOutput = null, from, to }: DepositOrder) =>
          execute.call({
            from: knownAsset(from),
            to: knownAsset(to),
            spendAsset: swapFormattingAsset(knownAsset(from)),
            destination: payee,
            acceptedBridgeValue: null,
            amount,
            exactOutput,
            payment,
          }),
      };
    },
  };
}

/** The bridge beside a rich Ethereum wallet. */
export async function startEthereumBridge() {
  const world = await startEthereumWorld();
  // The services get the very chain on which the wallet will pay; on another they wouldn't see its
  // deposits.
  const bridge = await startBridge({ ethereum: world.chain });
  const wallet = await world.walletWith({ wei: 100n * oneEther, dollars: 100_000n * oneDollar });
  // USDC is minted in a step of its own, and the block after it puts the mint on the chain before
  // a test gets the wallet.
  await world.chain.mint(usdc.contract ?? '', await wallet.getAddress(), 100_000n * oneDollar);
  await world.chain.mine();
  return { ...world, ...bridge, wallet };
}

/** The same on TRON. */
export async function startTronBridge() {
  const world = await startTronWorld();
  const bridge = await startBridge({ tron: world.chain });
  // Unlike on Ethereum, nothing is minted or mined in addition here.
  const wallet = await world.walletWith({ sun: 100_000n * oneTrx, dollars: 100_000n * oneDollar });
  return { ...world, ...bridge, wallet };
}

/** Blocks come all the time: approvals wait for them. The result ends that. */
export function keepMining(chain: { mine(): Promise<void> }): () => Promise<void> {
  const timer = setInterval(() => void chain.mine(), 30);
  // Ends the mining even if the test fails before it calls the returned function. Clearing the
  // timer twice does no harm.
  onTestFinished(() => clearInterval(timer));
  // One more block follows after the timer has stopped, so what was sent last can still get into
  // one. The caller should await it.
  return () => {
    clearInterval(timer);
    return chain.mine();
  };
}
