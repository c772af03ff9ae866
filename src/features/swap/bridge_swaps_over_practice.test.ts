import { expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { atomicToDecimal } from '#/core/money/atomic_to_decimal';
import { knownAsset } from '#/core/swaps/testing/known_asset';
import { oneEther } from '#/core/wallet/evm/testing/ethereum_world';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { FakeClock } from '#/platform/clock/fake_clock';
import { Ledger } from '../../../host/engines/zano/ledger';
import { ledgerPath } from '../../../host/engines/zano/ledger_path';
import { createAppPaths } from '../../../host/storage/app_paths';
import { LocalChain } from '../../../practice/bitcoin/local_chain/local_chain';
import { startEthereum } from '../../../practice/ethereum/start_ethereum';
import { unheldAddress } from '../../../practice/swaps/unheld_address';
import { startTron } from '../../../practice/tron/start_tron';
import { ZanoPayer } from '../../../practice/zano/zano_payer';
import { BridgeDepositUncertainFailure } from './domain/bridge/bridge_deposit_failures';
import {
  type DepositOrder,
  keepMining,
  oneDollar,
  patience,
  startBridge,
  startEthereumBridge,
  startTronBridge,
} from './testing/bridge_world';

// Receipts are asked for every three seconds.
vi.mock('#/toolkit/timers', async (original) => {
  const timers = await original<typeof import('#/toolkit/timers')>();
  return { ...timers, delay: () => timers.delay(10) };
});

function ledgerOf({ dataFolder }: { readonly dataFolder: string }): Ledger {
  return new Ledger(createAppPaths(dataFolder).resolve(ledgerPath));
}

interface CallingWallet {
  sendContractCall(call: object): Promise<string>;
}

test.each<DepositOrder>([
  { from: 'USDC:ETH', to: 'TDUSD:ZANO', amount: 100n * oneDollar },
  { from: 'USDT:ETH', to: 'ZANO:ZANO', amount: 200n * oneDollar },
  { from: 'ETH:ETH', to: 'TDUSD:ZANO', amount: oneEther / 10n },
  { from: 'USDT:TRX', to: 'TDUSD:ZANO', amount: 100n * oneDollar },
])(
  '$from becomes $to',
  async (order) => {
    const side = order.from === 'USDT:TRX' ? await startTronBridge() : await startEthereumBridge();
    const { appOf, chain, clock, host, payee, swaps, wallet } = side;
    keepMining(chain);
    const { bridge, deposit } = appOf(wallet, clock);
    const sides = { from: knownAsset(order.from), to: knownAsset(order.to) };
    const [quote] = await bridge.getQuotes({ ...sides, amount: order.amount, rateType: 'fixed' });
    expect(quote).toMatchObject({ ok: true, rateType: 'fixed' });
    const result = await deposit({ ...order, exactOutput: quote?.amountTo ?? 0n });
    const { orderId, txId } = result.ok ? result.value : expect.fail(`${result.failure.message}`);
    const question = { ...sides, provider: 'tindraldollar_bridge', id: orderId, depositHash: txId };
    await expect
      .poll(
        async () => {
          await swaps.advance();
          return bridge.getOrderStatus(question);
        },
        { timeout: patience },
      )
      .toMatchObject({ status: 'success', amountTo: quote?.amountTo, settledAssetKey: order.to });
    const { amountTo, payoutHash: paidIn } = await bridge.getOrderStatus(question);
    expect(await new ZanoPayer(ledgerOf(host)).received(payee)).toMatchObject([
      { txId: paidIn, amount: amountTo },
    ]);
    // What has come in did not fail, whatever the wallet's node says.
    const failed = {
      rpcCall: async () => ({ status: '0x0' }),
      waitForReceipt: async () => ({ isSuccess: false }),
    };
    Object.assign(wallet, failed);
    expect(await bridge.getOrderStatus(question)).toMatchObject({ status: 'success' });
  },
  patience,
);

test.each([
  ['TDUSD:ZANO', 'USDC:ETH', null],
  ['TDUSD:ZANO', 'USDT:TRX', null],
  ['TDUSD:ZANO', 'BTC:BTC', null],
  ['TDUSD:ZANO', 'BTC:BTC', 50_000n],
  ['ZANO:ZANO', 'ETH:ETH', null],
])(
  '%s goes out over the bridge as %s',
  async (fromKey, toKey, amountTo) => {
    const [from, to] = [knownAsset(fromKey), knownAsset(toKey)];
    const { chain: ethereum } = await startEthereum();
    const { chain: tron } = await startTron();
    const chains = { ETH: ethereum, TRX: tron, BTC: new LocalChain() };
    const { appOf, host, swaps } = await startBridge({ ethereum, tron, bitcoin: chains.BTC });
    const { bridge } = appOf(FakeLifecycleWallet.opened(CoinType.zano), new FakeClock(Date.now()));
    const withdrawalAddress = unheldAddress(to.network);
    const amount = 100n * 10n ** BigInt(from.decimals);
    const order = await bridge.createOrder({ from, to, amount, amountTo, withdrawalAddress });
    const due = atomicToDecimal(order.amount ?? 0n, from.decimals);
    const depositHash = await host.pay({
      address: order.depositAddress,
      amount: due,
      ticker: from.displayTicker,
    });
    await ledgerOf(host).mine();
    const ask = () => bridge.getOrderStatus({ from, to, provider: 'tindraldollar_bridge', id: order.id });
    await expect
      .poll(
        async () => {
          await swaps.advance();
          return (await ask()).status;
        },
        { timeout: patience },
      )
      .toBe('success');
    const chain = chains[to.network as keyof typeof chains];
    await chain.mine();
    const [payout] = await chain.received(withdrawalAddress);
    expect(await ask()).toMatchObject({
      amount: order.amount,
      amountTo: payout?.amount,
      payoutHash: payout?.txId,
      depositHash,
    });
    expect(order.amountTo).toBe(payout?.amount);
  },
  patience,
);

test.each<DepositOrder>([
  { from: 'ETH:ETH', to: 'TDUSD:ZANO', amount: oneEther / 10n },
  { from: 'USDT:TRX', to: 'TDUSD:ZANO', amount: 100n * oneDollar },
])(
  'a deposit of $from that fails on its chain is told as failed, though the bridge never hears of it',
  async (order) => {
    const isTron = order.from === 'USDT:TRX';
    const side = isTron ? await startTronBridge() : await startEthereumBridge();
    const { appOf, chain, clock, swaps } = side;
    const wallet: CallingWallet = side.wallet;
    const { bridge, deposit } = appOf(side.wallet, clock);
    const contracts = swaps.bridge.contractDeposits.contracts[isTron ? 'tron' : 'ethereum'];
    const stopMining = keepMining(chain);
    const send = wallet.sendContractCall.bind(wallet);
    vi.spyOn(wallet, 'sendContractCall').mockImplementation(async (call) => {
      if (!('spendsAmount' in call)) {
        return send(call); // An approval.
      }
      await stopMining();
      const txId = await send(call);
      // The bridge pauses before the next block.
      Object.assign(contracts?.state ?? {}, { paused: 1n });
      await swaps.advance();
      return txId;
    });
    const result = await deposit(order);
    const { orderId: id, txId: depositHash } = result.ok
      ? result.value
      : expect.fail(`${result.failure.message}`);
    const question = {
      from: knownAsset(order.from),
      to: knownAsset(order.to),
      provider: 'tindraldollar_bridge',
      id,
    };
    await chain.mine();
    expect(await bridge.getOrderStatus({ ...question, depositHash })).toMatchObject({
      status: 'failed',
      hasFailedOnChain: true,
    });
    expect(await bridge.getOrderStatus(question)).toMatchObject({ status: 'confirming' });
  },
  patience,
);

test.each<DepositOrder & { readonly broadcast: string }>([
  {
    from: 'ETH:ETH',
    to: 'TDUSD:ZANO',
    amount: oneEther / 10n,
    broadcast: 'eth_sendRawTransaction',
  },
  { from: 'USDT:TRX', to: 'TDUSD:ZANO', amount: 100n * oneDollar, broadcast: '/wallet/broadcasthex' },
])(
  'a deposit of $from about which nobody answers is followed by its order, and arrives once, also when it is made anew',
  async ({ broadcast, ...order }) => {
    const isTron = order.from === 'USDT:TRX';
    const side = isTron ? await startTronBridge() : await startEthereumBridge();
    const { appOf, chain, clock, node, swaps } = side;
    const wallet: CallingWallet = side.wallet;
    const { bridge, deposit } = appOf(side.wallet, clock);
    const stopMining = keepMining(chain);
    const send = wallet.sendContractCall.bind(wallet);
    const calls = vi.spyOn(wallet, 'sendContractCall').mockImplementation((call) => {
      node.faults = 'spendsAmount' in call ? { [broadcast]: { losesAnswer: true } } : {};
      return send(call);
    });
    const result = await deposit(order);
    const failure = result.ok ? null : result.failure;
    if (!(failure instanceof BridgeDepositUncertainFailure)) {
      expect.fail(`${failure?.message}`);
    }
    node.faults = {};
    calls.mockRestore();
    const { txId } = failure;
    const again = await deposit({ ...order, amount: (order.amount * 103n) / 100n }); // The same dollars.
    expect(again).toMatchObject({ failure: { txId, isForOther: true } });
    await stopMining();
    const question = {
      from: knownAsset(order.from),
      to: knownAsset(order.to),
      provider: 'tindraldollar_bridge',
    };
    await expect
      .poll(
        async () => {
          await swaps.advance();
          return bridge.getOrderStatus({ ...question, id: failure.orderId, depositHash: txId });
        },
        { timeout: patience },
      )
      .toMatchObject({ status: 'success' });
    const contracts = swaps.bridge.contractDeposits.contracts[isTron ? 'tron' : 'ethereum'];
    expect(await contracts?.deposits()).toMatchObject([{ txId, amount: order.amount }]);
  },
  patience,
);
