import { expect, onTestFinished, test, vi } from 'vitest';
import { Env } from '#/config/env';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { createWalletToken } from '#/core/lifecycle/add/create_wallet';
import { CreateWalletParams } from '#/core/lifecycle/add/create_wallet_params';
import { newWalletIdentity } from '#/core/lifecycle/add/new_wallet_identity';
import { switchActiveWalletToken } from '#/core/lifecycle/switch/switch_active_wallet';
import { privatePayActivityFor } from '#/core/private_pay/private_pay_activity';
import { walletRegistryToken } from '#/core/registry/wallet_registry';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { swapHistoryStoreToken } from '#/core/swaps/swap_history_store';
import { initSwapScreens } from '#/features/swap/injection_container';
import { swapHistoryBlocToken } from '#/features/swap/presentation/history/swap_history_bloc';
import { SwapHistoryStarted } from '#/features/swap/presentation/history/swap_history_event';
import { init } from '#/injection_container';
import { initPageServices } from '#/page_services';
import { HostEngines } from '#/platform/engines/host_engines';
import { createFakeDevice } from '#/platform/fake_device';
import { HostFileSystem } from '#/platform/files/host_file_system';
import { hostHttpClients } from '#/platform/http/host_http_client';
import { sl } from '#/toolkit/locator';
import { fundAddress } from '../../../host/engines/zano/fund_address';
import { Ledger } from '../../../host/engines/zano/ledger';
import { ledgerPath } from '../../../host/engines/zano/ledger_path';
import { createAppPaths } from '../../../host/storage/app_paths';
import { startLocalHost } from '../../../host/testing/local_host';
import { LocalChain } from '../../../practice/bitcoin/local_chain/local_chain';
import { startEthereum } from '../../../practice/ethereum/start_ethereum';
import { startSwaps } from '../../../practice/swaps/start_swaps';
import { unheldAddress } from '../../../practice/swaps/unheld_address';
import { startTron } from '../../../practice/tron/start_tron';
import { initPrivatePayDependencies } from './injection_container';
import { privatePayBlocToken } from './presentation/private_pay_bloc';
import * as E from './presentation/private_pay_event';

vi.mock('#/toolkit/timers', async (original) => {
  const timers = await original<typeof import('#/toolkit/timers')>();
  return {
    ...timers,
    startTimer: (ms: number, action: () => void) =>
      timers.startTimer(ms === 15_000 ? 30 : ms === 450 ? 5 : ms, action),
    startPeriodicTimer: (ms: number, action: () => void) =>
      timers.startPeriodicTimer(ms === 30_000 ? 60 : ms, action),
  };
});
const { tdUsd } = VerifiedAssets;
const sleep = (ms: number) => new Promise((r) => setTimeout(r, ms));
const seedStart = Number(process.env.SEED ?? 1);
const rounds = Number(process.env.ROUNDS ?? 25);
function rng(seed: number) {
  let s = (seed * 2654435761) % 2 ** 32;
  return () => {
    s = (s * 1664525 + 1013904223) % 2 ** 32;
    return s / 2 ** 32;
  };
}

test('attack', async () => {
  const [{ chain: ethereum }, { chain: tron }] = await Promise.all([startEthereum(), startTron()]);
  const chains: any = { ethereum, tron, bitcoin: new LocalChain() };
  const host = await startLocalHost();
  const link = await host.connect();
  const device: any = createFakeDevice({
    engines: new HostEngines(link),
    files: new HostFileSystem(link),
    http: hostHttpClients(link.services.http),
  });
  await init(device);
  const { swaps, settings: services } = await startSwaps(chains);
  swaps.follow(host.dataFolder);
  await Env.load(async () =>
    Object.entries(services)
      .map((x) => x.join('='))
      .join('\n'),
  );
  sl.registerOnce(initPageServices);
  sl.registerOnce(initPrivatePayDependencies);
  sl.registerOnce(initSwapScreens);
  onTestFinished(async () => {
    const sessions = sl.get(walletSessionManagerToken);
    sessions.lock();
    await sessions.pendingCloses;
    await host.stop();
    sl.reset();
    await Env.load(async () => '');
  });
  const ledger = new Ledger(createAppPaths(host.dataFolder).resolve(ledgerPath));
  const create = async (now: number, pin: string | null) => {
    const identity = newWalletIdentity(CoinType.zano, sl.get(walletRegistryToken), { now: () => now });
    const r = await sl.get(createWalletToken).call(new CreateWalletParams({ ...identity, pin }));
    if (!r.ok) throw new Error(JSON.stringify(r));
    return sl.get(walletSessionManagerToken).walletId as string;
  };
  const mine = await create(1, '123456');
  const other = await create(2, null);
  await sl.get(switchActiveWalletToken).call(mine);
  const address = await sl.get(walletSessionManagerToken).wallet!.getAddress();
  await fundAddress(host.dataFolder, address, '50', 'ZANO');
  await fundAddress(host.dataFolder, address, '1000000', 'tdUSD');
  const total = async () => (await sl.get(walletSessionManagerToken).wallet!.getBalances()).get(tdUsd.id);
  await sl.get(walletSessionManagerToken).wallet!.startSync();
  await expect.poll(async () => (await total())?.unlocked ?? 0n, { timeout: 20000 }).toBeGreaterThan(0n);
  const configure = (settings: object) => host.control('engines.configure', { engine: 'zano', settings });
  const problems: string[] = [];
  const tally: Record<string, number> = {};

  for (let round = 0; round < rounds; round += 1) {
    const seed = seedStart * 1000 + round;
    const random = rng(seed);
    random();
    random();
    const pick = <T>(list: readonly T[]): T => list[Math.floor(random() * list.length)] as T;
    if (Date.now() - startedAt > 200_000) break;
    const story: string[] = [`#${seed}`];
    const [key, net, on, n] = pick([
      ['USDC:ETH', 'ETH', 'ethereum', 6],
      ['USDT:ETH', 'ETH', 'ethereum', 6],
      ['DAI:ETH', 'ETH', 'ethereum', 18],
      ['ETH:ETH', 'ETH', 'ethereum', 18],
      ['USDT:TRX', 'TRX', 'tron', 6],
      ['BTC:BTC', 'BTC', 'bitcoin', 8],
    ] as const);
    const payee = unheldAddress(net);
    const small = ['BTC:BTC', 'WBTC:ETH', 'ETH:ETH'].includes(key);
    const typed = pick(
      small
        ? ['0.0123', '0.01234567', '0.02', '.015', '0.0199999']
        : ['25', '12.5', '19.999999', '100.01', '33.333333', '20.'],
    );
    story.push(key, typed);
    const before = (await total())!.total;
    const pay = sl.get(privatePayBlocToken, mine);
    const confirmed: bigint[] = [];
    try {
      pay.add(new E.PrivatePayStarted());
      pay.add(new E.PrivatePayRecipientChanged({ input: payee }));
      pay.add(new E.PrivatePayPayoutSelected({ key }));
      pay.add(new E.PrivatePayAmountChanged({ input: typed }));
      try {
        await expect.poll(() => pay.state.blocker, { timeout: 8000 }).toBe('none');
      } catch {
        problems.push(`${story} blocker ${pay.state.blocker} ${pay.state.quoteFailure?.message}`);
        continue;
      }
      const amount = pay.state.amount!;
      const decimals = pay.state.payout!.asset.decimals;
      const onChain =
        decimals > n ? amount / 10n ** BigInt(decimals - n) : amount * 10n ** BigInt(n - decimals);
      pay.add(new E.PrivatePayReviewRequested());
      const fault = pick([
        'none',
        'loseOrder',
        'refuseOrder',
        'loseDeposit',
        'loseDepositTimeout',
        'disk',
        'diskLater',
        'switch',
        'switch',
        'price',
        'asksMore',
        'refunds',
        'paysShort',
        'back',
        'another',
        'numbers',
        'texts',
        'events',
        'statusDown',
        'leave',
        'stoppedEngine',
      ]);
      story.push(fault);
      const initial = 'bridge/initiate-swap-route';
      let later: Promise<unknown> = Promise.resolve();
      if (fault === 'loseOrder') swaps.faults = { [initial]: { losesAnswer: true } };
      if (fault === 'refuseOrder') swaps.faults = { [initial]: { status: 503 } };
      if (fault === 'loseDeposit') await configure({ lostAnswers: { send_transaction: '' } });
      if (fault === 'loseDepositTimeout')
        await configure({ delays: { send_transaction: 300 }, lostAnswers: { send_transaction: 'timeout' } });
      if (fault === 'disk') device.preferences.fail = () => new Error('ENOSPC');
      if (fault === 'price') {
        swaps.prices.dollars.set('USDC', 1 + random() / 10);
        for (const t of ['BTC', 'ETH', 'WBTC', 'EURC', 'DAI', 'USDT'])
          swaps.prices.dollars.set(t, (swaps.prices.dollars.get(t) ?? 1) * (0.97 + random() / 10));
      }
      if (['asksMore', 'refunds', 'paysShort'].includes(fault)) swaps.fate = fault as any;
      if (['back', 'another', 'numbers', 'texts'].includes(fault)) {
        if (random() < 0.5) swaps.lie = fault as any;
        else
          later = sleep(random() * 150).then(() => {
            swaps.lie = fault as any;
          });
      }
      if (fault === 'statusDown')
        swaps.faults = { 'bridge/swap-route': { status: 500 }, 'bridge/swap-session': { losesAnswer: true } };
      const tap = () => {
        const cost = pay.state.currentQuote?.cost;
        if (cost !== undefined && pay.state.canConfirm) confirmed.push(cost);
        if (cost !== undefined) pay.add(new E.PrivatePayConfirmed({ note: 'bill', cost }));
      };
      if (fault === 'switch') {
        const wait = random() * 250;
        story.push(wait.toFixed(0));
        later = sleep(wait).then(() => sl.get(switchActiveWalletToken).call(other));
      }
      if (fault === 'leave') later = sleep(random() * 200).then(() => pay.close());
      if (fault === 'diskLater')
        later = sleep(random() * 200).then(() => {
          device.preferences.fail = () => new Error('ENOSPC');
        });
      if (fault === 'stoppedEngine') await configure({ delays: { send_transaction: 200 } });
      tap();
      tap();
      for (let step = 0; step < 12; step += 1) {
        await sleep(random() * 60);
        if (fault === 'events') {
          pay.add(
            pick([
              new E.PrivatePayEditRequested(),
              new E.PrivatePayReset(),
              new E.PrivatePayReviewRequested(),
              new E.PrivatePayAmountChanged({ input: '0.017' }),
              new E.PrivatePayRecipientChanged({ input: unheldAddress(net) }),
            ]),
          );
          if (pay.state.step === 'status') break;
        }
        if (pay.state.step === 'review' && !pay.state.paying) tap();
      }
      await later;
      swaps.faults = fault === 'statusDown' ? swaps.faults : {};
      if (fault === 'disk' || fault === 'diskLater') {
        await sleep(100);
        device.preferences.fail = () => null;
        if (pay.state.step === 'review') tap();
      }
      await configure({});
      if (fault === 'events') {
        await expect.poll(() => pay.state.paying, { timeout: 8000 }).toBe(false);
      }
      if (fault === 'switch') {
        await sleep(300);
        await sl.get(switchActiveWalletToken).call(mine);
        await sl.get(walletSessionManagerToken).wallet!.startSync();
      } else if (fault !== 'leave' && fault !== 'events') {
        try {
          await expect.poll(() => pay.state.paying, { timeout: 20000 }).toBe(false);
        } catch {
          problems.push(`${story} stays paying`);
        }
      }
      for (let step = 0; step < 14; step += 1) {
        ledger.mine(2);
        await ethereum.mine();
        await tron.mine();
        chains.bitcoin.mine();
        await swaps.advance();
        await sleep(40);
      }
      swaps.lie = null;
      swaps.faults = {};
      await sleep(200);
      ledger.mine(12);
      const got = (await chains[on].received(payee)).map((x: any) => x.amount as bigint);
      // History
      const history = sl.get(swapHistoryBlocToken);
      history.add(new SwapHistoryStarted());
      await expect
        .poll(() => history.state.status === 'loaded' && !history.state.refreshing, { timeout: 8000 })
        .toBe(true);
      history.close();
      const settle = async () => (await total())?.total ?? 0n;
      let after = await settle();
      for (let i = 0; i < 10; i += 1) {
        await sleep(60);
        const now = await settle();
        if (now === after && i > 3) break;
        after = now;
      }
      const spent = before - after;
      const { state } = pay;
      const told = `${state.step}/${state.status}/${state.notice}/${state.payFailure?.constructor.name ?? ''}/unknown=${state.depositOutcomeUnknown}`;
      tally[`${fault}:${told}:${got.length}`] = (tally[`${fault}:${told}:${got.length}`] ?? 0) + 1;
      const bad = (text: string) =>
        problems.push(
          `${story} ${text} | ${told} got=${got} want=${onChain} spent=${spent} paid=${state.paidCost} confirmed=${confirmed}`,
        );
      if (fault !== 'events') {
        if (got.length > 1) bad('PAID TWICE');
        if (got.length === 1 && got[0] !== onChain && fault !== 'paysShort') bad('OTHER AMOUNT');
      }
      const most = confirmed.reduce((a, b) => (b > a ? b : a), 0n);
      if (spent > most + 1n) bad('SPENT MORE THAN CONFIRMED');
      if (spent < 0n) bad('ODD BALANCE');
      if (
        state.step === 'review' &&
        fault !== 'switch' &&
        fault !== 'leave' &&
        fault !== 'events' &&
        spent !== 0n
      )
        bad('SAYS NOTHING SENT');
      if (state.isPaid && got.length === 0 && fault !== 'events') bad('SAYS PAID');
      if (
        state.step === 'status' &&
        !state.isPaid &&
        !state.hasFailed &&
        fault !== 'leave' &&
        fault !== 'switch'
      )
        bad('NOT ENDED');
      const entries = sl
        .get(swapHistoryStoreToken)
        .readAll()
        .filter((e) => e.kind === 'privatePay' && !seen.has(e.id));
      for (const e of entries) seen.add(e.id);
      const live = entries.filter((e) => e.status !== 'cancelled');
      if (spent !== 0n && live.length !== 1) bad(`ENTRIES ${JSON.stringify(entries)}`);
      if (spent !== 0n && live[0] && live[0].status !== 'success' && fault !== 'refunds')
        bad(`ENTRY ${JSON.stringify(live[0])}`);
      if (spent !== 0n && live[0]) {
        const a = privatePayActivityFor({ assetId: tdUsd.id, incoming: false, txId: live[0].depositTxId });
        if (!a?.detail) bad(`NO ACTIVITY ${JSON.stringify(live[0])}`);
        if (live[0].amountFrom !== spent) bad(`ENTRY COST ${JSON.stringify(live[0])}`);
      }
      if (spent === 0n && live.some((e) => e.status !== 'refunded'))
        tally[`${fault} open entry, nothing left`] = (tally[`${fault} open entry, nothing left`] ?? 0) + 1;
    } finally {
      pay.close();
      swaps.fate = null;
      swaps.lie = null;
      swaps.faults = {};
      device.preferences.fail = () => null;
      await configure({});
    }
  }
  console.log(JSON.stringify(tally, null, 1));
  console.log(`ROUNDS ${Object.values(tally).reduce((a, b) => a + b, 0)}`);
  console.log(`PROBLEMS ${problems.length}\n${problems.join('\n')}`);
  expect(problems.length).toBe(0);
}, 280_000);
const seen = new Set<string>();
const startedAt = Date.now();
