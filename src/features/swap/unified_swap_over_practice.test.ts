import { beforeEach, describe, expect, test, vi } from 'vitest';
import type { Asset } from '#/core/assets/asset';
import { nativeAsset } from '#/core/assets/native_asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { swapHistoryStoreToken } from '#/core/swaps/swap_history_store';
import { knownAsset } from '#/core/swaps/testing/known_asset';
import { sl } from '#/toolkit/locator';
import { fundAddress } from '../../../host/engines/zano/fund_address';
import type { Ledger } from '../../../host/engines/zano/ledger';
import { startEthereum } from '../../../practice/ethereum/start_ethereum';
import type { SwapServer } from '../../../practice/swaps/swap_server';
import { unheldAddress } from '../../../practice/swaps/unheld_address';
import { initSwapScreens } from './injection_container';
import { type UnifiedSwapBloc, unifiedSwapBlocToken } from './presentation/unified_swap_bloc';
import {
  UnifiedSwapAmountChanged,
  UnifiedSwapAssetSelected,
  UnifiedSwapConfirmed,
  UnifiedSwapDepositRetried,
  UnifiedSwapDestinationChanged,
  UnifiedSwapProviderSelected,
  UnifiedSwapReset,
  UnifiedSwapReviewRequested,
  UnifiedSwapStarted,
} from './presentation/unified_swap_event';
import { openNewWallet, startAppOverPractice } from './testing/app_over_practice';

// The order is asked about every 15 seconds.
vi.mock('#/toolkit/timers', async (original) => {
  const timers = await original<typeof import('#/toolkit/timers')>();
  return { ...timers, delay: (ms: number) => timers.delay(ms / 1_000) };
});

const { tdUsd, usdcOnEthereum: usdc, zano } = VerifiedAssets;
const oneZano = 1_000_000_000_000n;
const patience = { timeout: 20_000 };

let swaps: SwapServer;
let ethereum: Awaited<ReturnType<typeof startEthereum>>['chain'];
let node: Awaited<ReturnType<typeof startEthereum>>['node'];
let ledger: Ledger;
let swap: UnifiedSwapBloc;
let openScreen: () => void;
let clock: { advance(ms: number): void };
let fund: (address: string) => Promise<unknown>;
let balanceOf: (asset: Asset) => Promise<bigint>;

/** The app beside the other side of all swaps. */
beforeEach(async () => {
  const { settings, ...side } = await startEthereum();
  ({ chain: ethereum, node } = side);
  const app = await startAppOverPractice({ chains: { ethereum }, settings, register: initSwapScreens });
  ({ clock, ledger, swaps } = app);
  fund = (address) => fundAddress(app.dataFolder, address, '10', 'ZANO');
}, 60_000);

async function openSwap(coin: CoinType, pay: (address: string) => Promise<unknown>): Promise<void> {
  const { wallet, walletId } = await openNewWallet(coin);
  await pay(await wallet.getAddress());
  await wallet.startSync();
  balanceOf = async ({ id }) => (await wallet.getBalances()).get(id)?.total ?? 0n;
  await expect.poll(() => balanceOf(nativeAsset(coin)), patience).toBeGreaterThan(0n);
  openScreen = () => {
    swap = sl.get(unifiedSwapBlocToken, walletId);
    swap.add(new UnifiedSwapStarted());
  };
  openScreen();
  await expect.poll(() => swap.state.sendBalanceAtomic, patience).toBeGreaterThan(0n);
}

/** Blocks come, and the services go on, until the swap has ended. */
async function followToEnd(): Promise<void> {
  await expect
    .poll(async () => {
      await Promise.all([ledger.mine(), ethereum.mine()]);
      await swaps.advance();
      clock.advance(15_000);
      return swap.state.status;
    }, patience)
    .toBe('completed');
}

async function confirm(): Promise<void> {
  await expect.poll(() => swap.state.canConfirm, patience).toBe(true);
  swap.add(new UnifiedSwapReviewRequested());
  expect(swap.state.status).toBe('review');
  swap.add(new UnifiedSwapConfirmed());
}

const entries = () => sl.get(swapHistoryStoreToken).readAll();

describe('from a Zano wallet', () => {
  const fee = 10_000_000_000n;
  beforeEach(() => openSwap(CoinType.zano, fund));

  test('within Zano, review, wallet and history name the same amounts', async () => {
    swap.add(new UnifiedSwapAssetSelected({ asset: knownAsset('TDUSD:ZANO'), isFrom: false }));
    swap.add(new UnifiedSwapAmountChanged({ text: '1' }));
    await confirm();
    const amountTo = swap.state.selectedQuote?.amountTo;
    await expect.poll(() => swap.state.status, patience).toBe('completed');
    await expect.poll(() => balanceOf(tdUsd), patience).toBe(amountTo);
    expect(await balanceOf(zano)).toBe(9n * oneZano - fee);
    expect(entries()).toEqual([
      expect.objectContaining({ amountFrom: oneZano, amountTo, status: 'success' }),
    ]);
  });

  test('across chains, the coins arrive where the user said', async () => {
    const payee = unheldAddress('ETH');
    swap.add(new UnifiedSwapAssetSelected({ asset: knownAsset('ETH:ETH'), isFrom: false }));
    swap.add(new UnifiedSwapAmountChanged({ text: '5' }));
    swap.add(new UnifiedSwapDestinationChanged({ address: payee }));
    await expect.poll(() => swap.state.hasUsableQuote, patience).toBe(true);
    swap.add(new UnifiedSwapProviderSelected({ providerId: 'practice-steady' }));
    await confirm();
    await expect.poll(() => swap.state.status, patience).toBe('monitoring');
    await followToEnd();
    const { depositTxId, order } = swap.state;
    const amountTo = order?.amountTo;
    expect(await ethereum.received(payee)).toMatchObject([{ amount: amountTo, txId: order?.payoutHash }]);
    expect(entries()).toEqual([
      expect.objectContaining({ depositTxId, amountFrom: 5n * oneZano, amountTo, status: 'success' }),
    ]);
    await expect.poll(() => balanceOf(zano), patience).toBe(5n * oneZano - fee);
  });
});

test('an Ethereum wallet pays the dollar bridge itself', async () => {
  const dollars = 100_000_000n;
  await openSwap(CoinType.ethereum, async (address) => {
    await ethereum.pay(address, 10n ** 18n);
    await ethereum.mint(usdc.contract ?? '', address, 5n * dollars);
    await ethereum.mine();
  });
  const payee = unheldAddress('ZANO');
  swap.add(new UnifiedSwapAssetSelected({ asset: knownAsset('USDC:ETH'), isFrom: true }));
  swap.add(new UnifiedSwapAssetSelected({ asset: knownAsset('TDUSD:ZANO'), isFrom: false }));
  swap.add(new UnifiedSwapAmountChanged({ text: '100' }));
  swap.add(new UnifiedSwapDestinationChanged({ address: payee }));
  await confirm();
  // Its blocks alone: a deposit that takes minutes is no longer wanted.
  const mined = async () => {
    await ethereum.mine();
    return swap.state.status;
  };
  await expect.poll(mined, patience).toBe('monitoring');
  await followToEnd();
  const { depositTxId, order } = swap.state;
  expect(order?.status).toBe('success');
  await expect.poll(() => balanceOf(usdc), patience).toBe(4n * dollars);
  expect(entries()).toEqual([
    expect.objectContaining({
      depositTxId,
      amountFrom: dollars,
      amountTo: order?.amountTo,
      status: 'success',
    }),
  ]);
});

test('a swap is paid once, although its provider names another address when it is ordered anew', async () => {
  await openSwap(CoinType.ethereum, async (address) => {
    await ethereum.pay(address, 10n ** 19n);
    await ethereum.mine();
  });
  const order = async (text: string) => {
    swap.add(new UnifiedSwapAssetSelected({ asset: knownAsset('ZANO:ZANO'), isFrom: false }));
    swap.add(new UnifiedSwapAmountChanged({ text }));
    swap.add(new UnifiedSwapDestinationChanged({ address: unheldAddress('ZANO') }));
    await expect.poll(() => swap.state.hasUsableQuote, patience).toBe(true);
    swap.add(new UnifiedSwapProviderSelected({ providerId: 'practice-steady' }));
    await confirm();
  };
  const deposits = async () => {
    await ethereum.mine();
    const all = await Promise.all(swaps.orders.map(({ terms }) => ethereum.received(terms.depositAddress)));
    return all.map(({ length }) => length);
  };
  node.faults = { eth_sendRawTransaction: { losesAnswer: true } };
  await order('1');
  await expect.poll(() => swap.state.isDepositInDoubt, patience).toBe(true);
  node.faults = {};
  swap.close();
  openScreen();
  await expect.poll(() => swap.state.canLeaveOrder, patience).toBe(true);
  swap.add(new UnifiedSwapReset());
  await order('1.02'); // The same dollars.
  await expect.poll(() => swap.state.status, patience).toBe('depositFailed');
  expect(swap.state.failure).toMatchObject({ isForOther: true });
  expect(await deposits()).toEqual([1, 0]);
  swap.add(new UnifiedSwapDepositRetried());
  await expect.poll(() => swap.state.status, patience).toBe('monitoring');
  expect(await deposits()).toEqual([1, 1]);
});
