import { expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { decodeAbiUint } from '#/core/wallet/accounts/abi_answers';
import { erc20AllowanceCallData } from '#/core/wallet/accounts/erc20_call_data';
import type { EvmWallet } from '#/core/wallet/evm/evm_wallet';
import { usdt } from '#/core/wallet/evm/testing/ethereum_world';
import type { LifecycleWallet } from '#/core/wallet/lifecycle_wallet';
import { usdt as usdtOnTron } from '#/core/wallet/tron/testing/tron_world';
import { trc20AllowanceData } from '#/core/wallet/tron/trc20_call_data';
import type { TronWallet } from '#/core/wallet/tron/tron_wallet';
import {
  keepMining,
  oneDollar,
  patience,
  startEthereumBridge,
  startTronBridge,
} from './testing/bridge_world';

// Receipts are asked for every three seconds.
vi.mock('#/toolkit/timers', async (original) => {
  const timers = await original<typeof import('#/toolkit/timers')>();
  return { ...timers, delay: () => timers.delay(10) };
});

const killsEveryMs = 20;
const killsUntilMs = 240;

test.each(['ethereum', 'tron'] as const)(
  'killed at any moment of a deposit on %s',
  async (name) => {
    const isTron = name === 'tron';
    const side = isTron ? await startTronBridge() : await startEthereumBridge();
    const { appOf, swaps } = side;
    keepMining(side.chain);
    const amount = 100n * oneDollar;
    const order = { from: isTron ? 'USDT:TRX' : 'USDT:ETH', to: 'TDUSD:ZANO', amount };
    const deposits = async () => (await swaps.bridge.contractDeposits.contracts[name]?.deposits()) ?? [];
    const outcomes = new Set<number>();
    let { wallet }: { wallet: LifecycleWallet } = side;
    // On a busy machine the first deposit leaves later, and each try takes its time.
    const stepAfter = (delayMs: number) => (delayMs < killsUntilMs ? killsEveryMs : delayMs);
    for (let delayMs = 0; delayMs < killsUntilMs || !outcomes.has(1); delayMs += stepAfter(delayMs)) {
      const before = (await deposits()).length;
      const killed = appOf(wallet, side.clock).deposit(order);
      await new Promise((resolve) => setTimeout(resolve, delayMs));
      await side.killApp();
      void killed;
      wallet = side.walletAt();
      await wallet.open();
      await wallet.startSync();
      // What had left by then arrives.
      for (let block = 0; block < 3; block += 1) {
        await side.chain.mine();
        await (wallet as EvmWallet | TronWallet).syncNow();
      }
      const count = (await deposits()).length - before;
      expect([delayMs, count]).toEqual([delayMs, Math.min(count, 1)]);
      expect(await allowanceOf(wallet, swaps.settings), `${delayMs}`).toBeLessThanOrEqual(amount);
      outcomes.add(count);
    }
    expect([...outcomes].sort()).toEqual([0, 1]);
  },
  patience,
);

async function allowanceOf(
  wallet: LifecycleWallet,
  { BRIDGE_ETHEREUM_ROUTER = '', BRIDGE_TRON_ROUTER = '' }: Readonly<Record<string, string>>,
): Promise<bigint> {
  const owner = await wallet.getAddress();
  if (wallet.coin === CoinType.tron) {
    const data = trc20AllowanceData(owner, BRIDGE_TRON_ROUTER);
    const question = { contract: usdtOnTron.contract ?? '', data };
    return decodeAbiUint((await (wallet as TronWallet).callContract(question)).resultHex) ?? 0n;
  }
  const data = erc20AllowanceCallData(owner, BRIDGE_ETHEREUM_ROUTER);
  return decodeAbiUint(await (wallet as EvmWallet).callContract({ to: usdt.contract ?? '', data })) ?? 0n;
}
