import { expect, onTestFinished, test, vi } from 'vitest';
import { BroadcastUncertainFailure } from '#/core/error/transaction_errors';
import type { EvmWallet } from '#/core/wallet/evm/evm_wallet';
import { oneEther } from '#/core/wallet/evm/testing/ethereum_world';
import type { LifecycleWallet } from '#/core/wallet/lifecycle_wallet';
import type { TronWallet } from '#/core/wallet/tron/tron_wallet';
import type { ContractDeposits } from '../../../practice/swaps/bridge/contract_deposits';
import { BridgeDepositUncertainFailure } from './domain/bridge/bridge_deposit_failures';
import { known, oneDollar, startEthereumBridge, startTronBridge } from './testing/bridge_world';

vi.mock('#/toolkit/timers', async (original) => {
  const timers = await original<typeof import('#/toolkit/timers')>();
  return { ...timers, delay: () => timers.delay(10) };
});

const seedBase = Number(process.env.SEED ?? 1);
const rounds = Number(process.env.ROUNDS ?? 60);

test.each(['ethereum', 'tron'] as const)(
  'random %s',
  async (name) => {
    let seed = seedBase * 7919 + (name === 'tron' ? 13 : 0);
    const random = () => {
      seed = (seed * 1103515245 + 12345) % 2147483648;
      return seed / 2147483648;
    };
    const pick = <T>(list: readonly T[]): T => list[Math.floor(random() * list.length)] as T;
    const isTron = name === 'tron';
    const side = isTron ? await startTronBridge() : await startEthereumBridge();
    const { appOf, swaps, clock } = side;
    const mining = true;
    const timer = setInterval(() => {
      clock.advance(1000);
      if (mining && random() < 0.5) void side.chain.mine().catch(() => {});
    }, 15);
    onTestFinished(() => clearInterval(timer));
    const deposits = async () => (await swaps.bridge.contractDeposits.contracts[name]?.deposits()) ?? [];
    const keys = swaps.bridge.contractDeposits as unknown as { ContractDeposits: ContractDeposits };
    void keys;
    let wallet: LifecycleWallet = side.wallet;
    const node = side.node as unknown as { faults: Record<string, unknown> };
    const methods = isTron
      ? [
          '/wallet/broadcasthex',
          '/wallet/triggerconstantcontract',
          '/wallet/getaccount',
          '/wallet/gettransactioninfobyid',
          '/wallet/getnowblock',
        ]
      : [
          'eth_sendRawTransaction',
          'eth_call',
          'eth_getTransactionReceipt',
          'eth_estimateGas',
          'eth_getTransactionCount',
          'eth_getTransactionByHash',
        ];
    const kinds: Record<string, number> = {};
    const told: string[] = [];
    for (let round = 0; round < rounds; round += 1) {
      const from = isTron ? 'USDT:TRX' : pick(['USDC:ETH', 'USDT:ETH', 'ETH:ETH']);
      const to = pick(['TDUSD:ZANO', 'ZANO:ZANO']);
      const dollars = 20 + Math.floor(random() * 100);
      const amount = from === 'ETH:ETH' ? (oneEther * BigInt(dollars)) / 4000n : BigInt(dollars) * oneDollar;
      const { bridge, deposit } = appOf(wallet, clock);
      const sides = { from: known(from), to: known(to) };
      const [quote] =
        random() < 0.5 ? await bridge.getQuotes({ ...sides, amount, rateType: 'fixed' }).catch(() => []) : [];
      const before = await deposits();
      const faultTimer = setInterval(() => {
        node.faults =
          random() < 0.45
            ? {
                [pick([methods[0] ?? '', pick(methods)])]: pick([
                  { losesAnswer: true },
                  { losesAnswer: true },
                  { status: 500, body: 'x' },
                  { status: 429, body: 'busy' },
                ]),
              }
            : {};
        swaps.faults = random() < 0.08 ? { 'bridge/fee-estimate': { losesAnswer: true } } : {};
      }, 12);
      const killMs = random() < 0.25 ? random() * 250 : null;
      const running = deposit({ from, to, amount, exactOutput: quote?.ok ? quote.amountTo : null });
      const result = await Promise.race([
        running,
        ...(killMs === null ? [] : [new Promise<null>((r) => setTimeout(() => r(null), killMs))]),
        new Promise<'stuck'>((r) => setTimeout(() => r('stuck'), 30_000)),
      ]);
      clearInterval(faultTimer);
      node.faults = {};
      swaps.faults = {};
      if (result === 'stuck') throw new Error(`stuck in round ${round} ${from}`);
      if (result === null) {
        await side.killApp();
        wallet = side.walletAt();
        await wallet.open();
        await wallet.startSync();
      }
      for (let block = 0; block < 4; block += 1) {
        await side.chain.mine();
        await (wallet as EvmWallet | TronWallet).syncNow();
      }
      const after = await deposits();
      const fresh = after.slice(before.length);
      const what = result === null ? 'killed' : result.ok ? 'ok' : `${result.failure.constructor.name}`;
      const line = `${round} ${from}->${to} ${what} ${result && !result.ok ? result.failure.message : ''} deposits=${fresh.length}`;
      told.push(line);
      kinds[`${what}/${fresh.length}`] = (kinds[`${what}/${fresh.length}`] ?? 0) + 1;
      expect(fresh.length, line).toBeLessThanOrEqual(1);
      if (result?.ok)
        expect(
          fresh.map((d) => d.txId),
          line,
        ).toEqual([result.value.txId]);
      else if (result && !(result.failure instanceof BroadcastUncertainFailure))
        expect(fresh.length, line).toBe(0);
      if (result && !result.ok && fresh.length)
        expect(result.failure, line).toBeInstanceOf(BridgeDepositUncertainFailure);
      for (const d of fresh) expect(d.amount, line).toBeLessThanOrEqual(amount);
    }
    console.log(name, JSON.stringify(kinds, null, 1), told.filter((l) => !l.includes(' ok ')).join('\n'));
  },
  400_000,
);
