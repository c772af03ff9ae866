import { expect, test, vi } from 'vitest';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import type { EvmWallet } from '#/core/wallet/evm/evm_wallet';
import { sl } from '#/toolkit/locator';
import { startEthereum } from '../../../practice/ethereum/start_ethereum';
import { rampSettings } from '../../../practice/ramp/ramp_settings';
import { openNewWallet, startAppOverPractice } from '../swap/testing/app_over_practice';
import { RampReturn } from './domain/ramp_return';
import { initRampDependencies } from './injection_container';
import { type RampBloc, rampBlocToken } from './presentation/state/ramp_bloc';
import {
  RampAmountChanged,
  RampContinuePressed,
  RampDepositConfirmed,
  RampDepositResumed,
  RampOrdersRefreshed,
  RampStarted,
  RampWidgetClosed,
} from './presentation/state/ramp_event';
import { rampNoticeText } from './presentation/texts/ramp_notice_text';

// MoonPay is asked for a minute.
vi.mock('#/toolkit/timers', async (original) => {
  const timers = await original<typeof import('#/toolkit/timers')>();
  return { ...timers, delay: (ms: number) => timers.delay(ms / 1_000) };
});

const patience = { timeout: 12_000 };
const lost = { eth_sendRawTransaction: { losesAnswer: true } };

test('coins whose sale nobody answered are not sent again for a new sale, unless their owner wants that', async () => {
  const { chain, node, settings } = await startEthereum();
  const { swaps } = await startAppOverPractice({
    chains: { ethereum: chain },
    settings: { ...settings, ...rampSettings(null) },
    register: initRampDependencies,
  });
  const { wallet, walletId } = await openNewWallet(CoinType.ethereum);
  await chain.pay(await wallet.getAddress(), 10n ** 19n);
  await chain.mine();
  await wallet.startSync();
  const { id: assetId } = nativeAsset(CoinType.ethereum);
  await (wallet as EvmWallet).syncNow();
  const ramp: RampBloc = sl.get(rampBlocToken, walletId);
  ramp.add(new RampStarted({ flow: 'sell', assetId }));
  await expect.poll(() => ramp.state.balanceAtomic, patience).toBeGreaterThan(0n);

  const reachDeposit = () => expect.poll(() => ramp.state.depositStage, patience).toBe('ready');
  const sell = async () => {
    ramp.add(new RampAmountChanged({ text: '0.1' }));
    ramp.add(new RampContinuePressed());
    await expect.poll(() => ramp.state.session, patience).not.toBeNull();
    const { session } = ramp.state;
    const page = session && swaps.ramp.page(session.externalTransactionId);
    if (!session || !page) {
      expect.fail('no page');
    }
    const result = RampReturn.fromUri(new URL(swaps.ramp.agree(page, { isPaid: false })));
    ramp.add(new RampWidgetClosed({ session, result }));
    return session.externalTransactionId;
  };
  const received = async () =>
    (await Promise.all(swaps.orders.map(({ terms }) => chain.received(terms.depositAddress)))).map(
      ({ length }) => length,
    );

  await sell();
  await reachDeposit();
  node.faults = lost;
  ramp.add(new RampDepositConfirmed());
  await expect.poll(() => ramp.state.notice?.kind, patience).toBe('depositUncertain');
  node.faults = {};
  await chain.mine();

  const second = await sell();
  await expect.poll(() => ramp.state.notice?.kind, patience).toBe('failure');
  const { notice } = ramp.state;
  expect(notice && rampNoticeText(notice, CoinType.ethereum)).toContain('a payment for this before');
  expect(await received()).toEqual([1, 0]);

  ramp.add(new RampOrdersRefreshed());
  const isWaiting = () =>
    ramp.state.orders.some((one) => one.externalTransactionId === second && one.awaitsDeposit);
  await expect.poll(isWaiting, patience).toBe(true);
  ramp.add(new RampDepositResumed({ orderId: second }));
  await reachDeposit();
  ramp.add(new RampDepositConfirmed());
  await expect.poll(() => ramp.state.notice?.kind, patience).toBe('depositSent');
  await chain.mine();
  expect(await received()).toEqual([1, 1]);
});
