import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { Env } from '#/config/env';
import { newPayment } from '#/core/payments/testing/new_payment';
import { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { CuratedSwapAssets } from '#/core/swaps/curated_swap_assets';
import { swapFormattingAsset } from '#/core/swaps/swap_formatting_asset';
import { jsonMember } from '#/core/utils/json_member';
import { erc20ApproveCallData } from '#/core/wallet/accounts/erc20_call_data';
import { oneEther, startEthereumWorld, usdc, usdt } from '#/core/wallet/evm/testing/ethereum_world';
import type { LifecycleWallet } from '#/core/wallet/lifecycle_wallet';
import { oneTrx, startTronWorld } from '#/core/wallet/tron/testing/tron_world';
import type { DeviceClock } from '#/platform/clock/device_clock';
import { type PracticeHost, startPracticeHost } from '../../../host/engines/zano/testing/practice_host';
import { NoteKeys } from '../../../practice/swaps/bridge/note_keys';
import { startSwaps } from '../../../practice/swaps/start_swaps';
import type { SwapServer } from '../../../practice/swaps/swap_server';
import type { PayingChains } from '../../../practice/swaps/swap_side';
import { unheldAddress } from '../../../practice/swaps/unheld_address';
import { wordAt } from './data/bridge/abi_words';
import { TindralSwapDepositService } from './data/bridge/ethereum/tindral_swap_deposit_service';
import { TindralDollarBridgeRepository } from './data/bridge/repository/tindral_dollar_bridge_repository';
import { TindralDollarBridgeClient } from './data/bridge/tindral_dollar_bridge_client';
import { TindralSwapTronDepositService } from './data/bridge/tron/tindral_swap_tron_deposit_service';
import { ExecuteBridgeDeposit } from './domain/use_cases/execute_bridge_deposit';
import { liesAbout } from './testing/lies_about';

// Receipts are asked for every three seconds.
vi.mock('#/toolkit/timers', async (original) => {
  const timers = await original<typeof import('#/toolkit/timers')>();
  return { ...timers, delay: () => timers.delay(10) };
});

const known = (key: string) => CuratedSwapAssets.byKey(key) ?? expect.fail(key);
const oneDollar = 1_000_000n;
const patience = 120_000;

let host: PracticeHost;
let swaps: SwapServer;
let payee: string;
beforeEach(async () => {
  host = await startPracticeHost();
  onTestFinished(() => host.stop());
  onTestFinished(() => Env.load(async () => ''));
  payee = unheldAddress('ZANO');
});

async function startBridge(chains: PayingChains): Promise<void> {
  const started = await startSwaps(chains);
  ({ swaps } = started);
  swaps.follow(host.dataFolder);
  const lines = Object.entries(started.settings).map((setting) => setting.join('='));
  await Env.load(async () => lines.join('\n'));
}

/** Blocks come all the time, because approvals wait for them. */
function keepMining(chain: { mine(): Promise<void> }): void {
  const timer = setInterval(() => void chain.mine(), 30);
  onTestFinished(() => clearInterval(timer));
}

interface Order {
  readonly from: string;
  readonly to: string;
  readonly amount: bigint;
  readonly exactOutput?: bigint | null;
}

/** What the app has while this wallet is open. */
function appOf(wallet: LifecycleWallet, clock: DeviceClock) {
  const sessions = new WalletSessionManager();
  sessions.begin('wallet_1', wallet);
  const payment = newPayment(sessions);
  const client = new TindralDollarBridgeClient(host.http, swaps.url);
  const openWallet = () => sessions.wallet;
  const tron = new TindralSwapTronDepositService(client, { clock, openWallet });
  const ethereum = new TindralSwapDepositService(client, clock);
  const execute = new ExecuteBridgeDeposit({ ethereum, tron });
  const estimateTronDeposit = (amount: bigint) => tron.estimate(amount);
  return {
    bridge: new TindralDollarBridgeRepository(client, { clock, openWallet, estimateTronDeposit }),
    deposit: ({ amount, exactOutput = null, from, to }: Order) =>
      execute.call({
        from: known(from),
        to: known(to),
        spendAsset: swapFormattingAsset(known(from)),
        destination: payee,
        acceptedBridgeValue: null,
        amount,
        exactOutput,
        payment,
      }),
  };
}

test.each<Order>([
  { from: 'USDC:ETH', to: 'TDUSD:ZANO', amount: 100n * oneDollar },
  { from: 'USDT:ETH', to: 'ZANO:ZANO', amount: 200n * oneDollar },
  { from: 'ETH:ETH', to: 'TDUSD:ZANO', amount: oneEther / 10n },
  { from: 'USDT:TRX', to: 'TDUSD:ZANO', amount: 100n * oneDollar },
])(
  '$from becomes $to',
  async (order) => {
    const { clock, wallet } = order.from === 'USDT:TRX' ? await tronSide() : await ethereumSide();
    const { bridge, deposit } = appOf(wallet, clock);
    const sides = { from: known(order.from), to: known(order.to) };
    const [quote] = await bridge.getQuotes({ ...sides, amount: order.amount, rateType: 'fixed' });
    expect(quote).toMatchObject({ ok: true, rateType: 'fixed' });
    const result = await deposit({ ...order, exactOutput: quote?.amountTo ?? 0n });
    const { orderId, txId } = result.ok ? result.value : expect.fail(`${result.failure.message}`);
    const question = { ...sides, provider: 'tindraldollar_bridge', id: orderId, depositHash: txId };
    await expect
      .poll(async () => {
        await swaps.advance();
        return bridge.getOrderStatus(question);
      })
      .toMatchObject({ status: 'success', amountTo: quote?.amountTo, settledAssetKey: order.to });
  },
  patience,
);

async function ethereumSide() {
  const world = await startEthereumWorld();
  await startBridge({ ethereum: world.chain });
  const wallet = await world.walletWith({ wei: 100n * oneEther, dollars: 100_000n * oneDollar });
  await world.chain.mint(usdc.contract ?? '', await wallet.getAddress(), 100_000n * oneDollar);
  keepMining(world.chain);
  return { ...world, wallet };
}

async function tronSide() {
  const world = await startTronWorld();
  await startBridge({ tron: world.chain });
  const wallet = await world.walletWith({ sun: 100_000n * oneTrx, dollars: 100_000n * oneDollar });
  keepMining(world.chain);
  return { ...world, wallet };
}

/** What went into the contracts, the oldest first, with its note. */
async function deposited(chain: 'ethereum' | 'tron', keys: NoteKeys) {
  const all = await swaps.bridge.contractDeposits.contracts[chain]?.deposits();
  return (all ?? []).map(({ amount, envelope, txId }) => ({ amount, txId, note: keys.open(envelope) }));
}

interface Watch {
  readonly mine: () => Promise<void>;
  /** How often the wallet has sent anything. */
  readonly sent: () => Promise<number>;
  /** What a deposit's own call asks for at least, as a part of what is due. */
  readonly minimumOf: (txId: string) => Promise<number>;
}

const questions = ['application-data', 'wallet-query-address', 'deposit-tokens', 'fee-estimate'];

/**
 * Pays again and again, each time with another lie in one answer. Either nothing leaves, or the pinned contract gets what
 * was confirmed, for the user's payee and with a sound minimum.
 */
async function depositAmongLies(
  chain: 'ethereum' | 'tron',
  order: Order,
  deposit: ReturnType<typeof appOf>['deposit'],
  { mine, minimumOf, sent }: Watch,
) {
  const keys = new NoteKeys();
  const told = new Map<string, unknown[]>();
  const honest = (name: string) => (answer: unknown) =>
    name === 'application-data' ? { ...(answer as object), rsaPublicKey: keys.publicKey } : answer; // Who opens all notes.
  const listening = (name: string) => (answer: unknown) => {
    told.set(name, [...(told.get(name) ?? []), honest(name)(answer)]);
    return honest(name)(answer);
  };
  const changesBy = (change: typeof honest) =>
    Object.fromEntries(questions.map((name) => [`bridge/${name}`, change(name)]));
  swaps.changes = changesBy(listening);
  expect(await deposit(order)).toMatchObject({ ok: true });
  await mine();

  const outcomes = { left: 0, stopped: 0 };
  for (const [name, answers] of told) {
    for (const [place, truth] of answers.entries()) {
      for (const lie of liesAbout(truth).filter(({ what }) => !what.startsWith('rsaPublicKey = "'))) {
        let asked = 0;
        const lying = (answer: unknown) => {
          asked += 1;
          const current = honest(name)(answer);
          return asked === place + 1
            ? (liesAbout(current).find(({ what }) => what === lie.what)?.answer ?? lie.answer)
            : current;
        };
        swaps.changes = { ...changesBy(honest), [`bridge/${name}`]: lying };
        const [before, sentBefore] = [await deposited(chain, keys), await sent()];
        const result = await deposit(order);
        await mine();
        expect([lie.what, await sent()]).toEqual([lie.what, sentBefore + (result.ok ? 1 : 0)]);
        const [latest, ...others] = (await deposited(chain, keys)).slice(before.length);
        const what = `${name}: ${lie.what}`;
        if (!result.ok) {
          expect([what, latest]).toEqual([what, undefined]);
          outcomes.stopped += 1;
          continue;
        }
        expect([what, others.length]).toEqual([what, 0]);
        expect([what, latest?.amount, latest?.note?.zanoAddress]).toEqual([what, order.amount, payee]);
        expect(await minimumOf(latest?.txId ?? ''), what).toBeGreaterThanOrEqual(0.97);
        outcomes.left += 1;
      }
    }
  }
  return outcomes;
}

test.each<Order & { readonly most: number }>([
  { from: 'USDC:ETH', to: 'TDUSD:ZANO', amount: 100n * oneDollar, most: 100e6 },
  {
    from: 'USDT:ETH',
    to: 'ZANO:ZANO',
    amount: 100n * oneDollar,
    exactOutput: 9_900_000_000_000n,
    most: 100e6,
  },
  { from: 'ETH:ETH', to: 'TDUSD:ZANO', amount: oneEther / 10n, most: 400e6 },
])(
  '$from goes in, whatever the bridge says',
  async ({ most, ...order }) => {
    const { chain, clock, wallet } = await ethereumSide();
    const owner = await wallet.getAddress();
    const { deposit } = appOf(wallet, clock);
    const router = swaps.settings.BRIDGE_ETHEREUM_ROUTER ?? '';
    for (const { contract } of [usdc, usdt]) {
      const data = erc20ApproveCallData(10n ** 12n, router);
      await wallet.waitForReceipt(await wallet.sendContractCall({ to: contract ?? '', data }));
    }
    /** The word in which each function has its least in USDC, or in DAI. */
    const places: Readonly<Record<string, [number, number]>> = {
      '0x518a2e55': [1, 1e12],
      '0xb778228e': [2, 1],
      '0xc8c9eabd': [0, 1],
    };
    const outcomes = await depositAmongLies('ethereum', order, deposit, {
      mine: () => chain.mine(),
      sent: async () => Number(await chain.call('eth_getTransactionCount', owner, 'latest')),
      minimumOf: async (txId) => {
        const input = String(jsonMember(await chain.call('eth_getTransactionByHash', txId), 'input'));
        const [place = 0, scale = 1] = places[input.slice(0, 10)] ?? [];
        return Number(wordAt(input.slice(10), place)) / scale / most;
      },
    });
    console.log(outcomes);
  },
  patience,
);
