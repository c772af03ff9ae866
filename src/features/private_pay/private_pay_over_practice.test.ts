import { beforeEach, expect, test, vi } from 'vitest';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { privatePayActivityFor } from '#/core/private_pay/private_pay_activity';
import { activeProfileToken } from '#/core/profile/active_profile';
import { ProfileId } from '#/core/profile/profile_id';
import { swapHistoryStoreToken } from '#/core/swaps/swap_history_store';
import { openNewWallet, startAppOverPractice } from '#/features/swap/testing/app_over_practice';
import { liesAbout } from '#/features/swap/testing/lies_about';
import { sl } from '#/toolkit/locator';
import { fundAddress } from '../../../host/engines/zano/fund_address';
import type { Ledger } from '../../../host/engines/zano/ledger';
import { LocalChain } from '../../../practice/bitcoin/local_chain/local_chain';
import { startEthereum } from '../../../practice/ethereum/start_ethereum';
import type { SwapServer } from '../../../practice/swaps/swap_server';
import { unheldAddress } from '../../../practice/swaps/unheld_address';
import { startTron } from '../../../practice/tron/start_tron';
import { initPrivatePayDependencies } from './injection_container';
import { type PrivatePayBloc, privatePayBlocToken } from './presentation/private_pay_bloc';
import {
  PrivatePayAmountChanged,
  PrivatePayConfirmed,
  PrivatePayEditRequested,
  PrivatePayPayoutSelected,
  PrivatePayRecipientChanged,
  PrivatePayReset,
  PrivatePayReviewRequested,
  PrivatePayStarted,
} from './presentation/private_pay_event';

// The order is asked about every 15 seconds.
vi.mock('#/toolkit/timers', async (original) => {
  const timers = await original<typeof import('#/toolkit/timers')>();
  return {
    ...timers,
    startTimer: (ms: number, action: () => void) => timers.startTimer(ms === 15_000 ? 50 : ms, action),
  };
});

const { tdUsd } = VerifiedAssets;
const patience = { timeout: 20_000 };
const start = 100_000_000n;

let swaps: SwapServer;
let ledger: Ledger;
let chains: {
  readonly ethereum: Awaited<ReturnType<typeof startEthereum>>['chain'];
  readonly tron: Awaited<ReturnType<typeof startTron>>['chain'];
  readonly bitcoin: LocalChain;
};
let pay: PrivatePayBloc;
let balance: () => Promise<bigint>;

/** The app with 10,000 tdUSD and 10 ZANO, beside the bridge and the chains on which it pays out. */
beforeEach(async () => {
  const [{ chain: ethereum }, { chain: tron }] = await Promise.all([startEthereum(), startTron()]);
  chains = { ethereum, tron, bitcoin: new LocalChain() };
  const app = await startAppOverPractice({ chains, register: initPrivatePayDependencies });
  ({ ledger, swaps } = app);
  const { wallet, walletId } = await openNewWallet(CoinType.zano);
  const address = await wallet.getAddress();
  await fundAddress(app.dataFolder, address, '10', 'ZANO');
  await fundAddress(app.dataFolder, address, '10000', 'tdUSD');
  await wallet.startSync();
  balance = async () => (await wallet.getBalances()).get(tdUsd.id)?.total ?? 0n;
  await expect.poll(balance, patience).toBe(start);
  pay = sl.get(privatePayBlocToken, walletId);
  pay.add(new PrivatePayStarted());
}, 60_000);

async function review(payee: string, key: string, amount: string): Promise<bigint> {
  pay.add(new PrivatePayRecipientChanged({ input: payee }));
  pay.add(new PrivatePayPayoutSelected({ key }));
  pay.add(new PrivatePayAmountChanged({ input: amount }));
  await expect.poll(() => pay.state.blocker, patience).toBe('none');
  pay.add(new PrivatePayReviewRequested());
  return pay.state.currentQuote?.cost ?? expect.fail();
}

/** Blocks come, and the bridge goes on, until the payment has ended. */
async function followToEnd(): Promise<void> {
  await expect.poll(() => pay.state.step, patience).toBe('status');
  await expect
    .poll(async () => {
      await Promise.all([ledger.mine(), chains.ethereum.mine(), chains.tron.mine(), chains.bitcoin.mine()]);
      await swaps.advance();
      return pay.state.isPaid || pay.state.hasFailed;
    }, patience)
    .toBe(true);
}

test.each([
  { key: 'USDC:ETH', network: 'ETH', amount: '25', arrives: 25_000_000n, on: 'ethereum' },
  { key: 'USDT:TRX', network: 'TRX', amount: '12.5', arrives: 12_500_000n, on: 'tron' },
  { key: 'BTC:BTC', network: 'BTC', amount: '0.0005', arrives: 50_000n, on: 'bitcoin' },
] as const)('$amount $key: the payee has exactly that, and all say the same', async (row) => {
  const payee = unheldAddress(row.network);
  const cost = await review(payee, row.key, row.amount);
  pay.add(new PrivatePayConfirmed({ note: '', cost }));
  pay.add(new PrivatePayConfirmed({ note: '', cost }));
  await followToEnd();
  const received = await chains[row.on].received(payee);
  expect(received.map(({ amount }) => amount)).toEqual([row.arrives]);
  const {
    deposit: { txId },
    paidCost,
  } = pay.state;
  await expect.poll(balance, patience).toBe(start - (paidCost ?? 0n));
  expect([pay.state.isPaid, paidCost !== null && paidCost <= cost]).toEqual([true, true]);
  expect(sl.get(swapHistoryStoreToken).readAll()).toEqual([
    expect.objectContaining({
      kind: 'privatePay',
      status: 'success',
      amountFrom: paidCost,
      amountTo: row.arrives,
      depositTxId: txId,
    }),
  ]);
  const activity = privatePayActivityFor({ assetId: tdUsd.id, incoming: false, txId });
  expect(activity?.detail).toContain(`${row.amount} ${row.key.split(':')[0]} on `);
});

test('what the bridge sends back is told, and nobody is paid', async () => {
  const payee = unheldAddress('ETH');
  swaps.fate = 'refunds';
  const cost = await review(payee, 'USDC:ETH', '25');
  pay.add(new PrivatePayConfirmed({ note: '', cost }));
  await followToEnd();
  expect(pay.state.hasFailed).toBe(true);
  expect(await chains.ethereum.received(payee)).toEqual([]);
  await expect.poll(balance, patience).toBe(start);
});

test('an order whose answer got lost costs nothing, and the next one is paid once', async () => {
  const payee = unheldAddress('ETH');
  const cost = await review(payee, 'USDC:ETH', '25');
  swaps.faults = { 'bridge/initiate-swap-route': { losesAnswer: true } };
  pay.add(new PrivatePayConfirmed({ note: '', cost }));
  await expect.poll(() => pay.state.payFailure, patience).not.toBeNull();
  expect([pay.state.step, await balance()]).toEqual(['review', start]);
  swaps.faults = {};
  pay.add(new PrivatePayConfirmed({ note: '', cost: pay.state.currentQuote?.cost ?? 0n }));
  await followToEnd();
  expect((await chains.ethereum.received(payee)).map(({ amount }) => amount)).toEqual([25_000_000n]);
});

test('a dearer order waits until its price was confirmed', async () => {
  const payee = unheldAddress('ETH');
  const cost = await review(payee, 'USDC:ETH', '25');
  swaps.fate = 'asksMore';
  pay.add(new PrivatePayConfirmed({ note: '', cost }));
  await expect.poll(() => pay.state.notice, patience).toBe('priceChanged');
  const dearer = pay.state.currentQuote?.cost ?? 0n;
  expect([dearer > cost, await balance()]).toEqual([true, start]);
  pay.add(new PrivatePayConfirmed({ note: '', cost: dearer }));
  await followToEnd();
  expect(pay.state.paidCost).toBe(dearer);
});

test('a payment stays in the profile in which its screen was opened', async () => {
  const profile = sl.get(activeProfileToken);
  const history = sl.get(swapHistoryStoreToken);
  const cost = await review(unheldAddress('ETH'), 'USDC:ETH', '25');
  profile.id = '0123456789ab';
  pay.add(new PrivatePayConfirmed({ note: '', cost }));
  await expect.poll(balance, patience).toBeLessThan(start);
  expect(history.readAll()).toEqual([]);
  profile.id = ProfileId.real;
  expect(history.readAll()).toHaveLength(1);
});

test('whatever the bridge says of an order, nothing leaves that wasn’t confirmed', async () => {
  const payee = unheldAddress('ETH');
  let [lies, stopped] = [1, 0];
  for (let place = 0; place < lies; place += 1) {
    let lie = '';
    swaps.changes = {
      'bridge/initiate-swap-route': (answer: unknown) => {
        const all = liesAbout(answer);
        lies = all.length;
        lie = all[place]?.what ?? '';
        return all[place]?.answer;
      },
    };
    const cost = await review(payee, 'USDC:ETH', '25');
    const before = await balance();
    pay.add(new PrivatePayConfirmed({ note: '', cost }));
    await expect.poll(() => pay.state.paying, patience).toBe(false);
    const spent = pay.state.step === 'status' ? (pay.state.paidCost ?? 0n) : 0n;
    await ledger.mine(10);
    await expect.poll(balance, patience).toBe(before - spent);
    expect([lie, spent <= cost]).toEqual([lie, true]);
    stopped += Number(spent === 0n);
    pay.add(spent === 0n ? new PrivatePayEditRequested() : new PrivatePayReset());
  }
  expect(lies).toBeGreaterThan(10);
  expect(stopped).toBeGreaterThan(5);
}, 120_000);
