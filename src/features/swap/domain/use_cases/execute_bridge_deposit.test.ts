/*
 * Runs `ExecuteBridgeDeposit` against two fake services that record their chain in `paid` and then
 * call `pay`, which a test can replace to make the payment fail. `beforeEach` builds a new use
 * case and a new deposit, so no payment under way leaks from one test into the next.
 */
import { beforeEach, expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { ServerException } from '#/core/error/exceptions';
import { ServerFailure, UnexpectedFailure } from '#/core/error/failures';
import { ok } from '#/core/error/result';
import { TransactionException, TransactionFailure } from '#/core/error/transaction_errors';
import { swapFormattingAsset } from '#/core/swaps/swap_formatting_asset';
import { knownAsset } from '#/core/swaps/testing/known_asset';
import { scriptedWallet } from '../../testing/deposit_world';
import {
  type BridgeDeposit,
  BridgeDepositBelowMarketException,
  BridgeDepositUncertainException,
} from '../bridge/bridge_deposit';
import {
  BridgeDepositBelowMarketFailure,
  BridgeDepositUncertainFailure,
} from '../bridge/bridge_deposit_failures';
import { ExecuteBridgeDeposit } from './execute_bridge_deposit';

const receipt = { orderId: 'deposit:1', txId: '0x1', spentAmount: null };

let deposit: BridgeDeposit;
let paid: string[];
let pay: () => void;
let execute: ExecuteBridgeDeposit;
beforeEach(() => {
  [paid, pay] = [[], () => {}];
  const serviceOf = (chain: string) => ({
    executeDeposit: async () => {
      paid.push(chain);
      // Read at the moment of payment, so a test can still replace `pay` after the use case has
      // been built.
      pay();
      return receipt;
    },
  });
  execute = new ExecuteBridgeDeposit({ ethereum: serviceOf('ethereum'), tron: serviceOf('tron') });
  deposit = {
    from: knownAsset('USDT:TRX'),
    to: knownAsset('TDUSD:ZANO'),
    amount: 100n,
    exactOutput: null,
    destination: 'Zx…',
    spendAsset: swapFormattingAsset(knownAsset('USDT:TRX')),
    acceptedBridgeValue: null,
    payment: scriptedWallet(CoinType.tron, {}).payment,
  };
});

test('two taps are one deposit, and what comes after it is another', async () => {
  // Both calls start before either settles and share one `payment`, so the service is paid once
  // and both get its receipt.
  const taps = await Promise.all([execute.call(deposit), execute.call(deposit)]);
  expect([taps, paid]).toEqual([[ok(receipt), ok(receipt)], ['tron']]);
  // The first deposit has settled, so the same `payment` is free again; USDC on Ethereum does not
  // take the Tron route and goes to the other service.
  await execute.call({ ...deposit, from: knownAsset('USDC:ETH') });
  expect(paid).toEqual(['tron', 'ethereum']);
});

const values = { bridgeValue: 994_999n, marketValue: 1_000_000n };

// The uncertain exception takes the transaction before the order, its failure the order before the
// transaction, so a mix-up of the two would show here.
test.each<[Error, object]>([
  [
    new BridgeDepositBelowMarketException(values),
    new BridgeDepositBelowMarketFailure(new BridgeDepositBelowMarketException(values).message, 100n, values),
  ],
  [
    new BridgeDepositUncertainException('no answer', '0x1', 'deposit:1'),
    new BridgeDepositUncertainFailure('no answer', 'deposit:1', '0x1'),
  ],
  [new ServerException('closed', 400), new ServerFailure('closed', 400)],
  [new TransactionException('paused'), new TransactionFailure('paused')],
  [new TypeError('no key'), new UnexpectedFailure('Bridge deposit failed: TypeError: no key')],
])('%s', async (error, failure) => {
  pay = () => {
    throw error;
  };
  expect(await execute.call(deposit)).toEqual({ ok: false, failure });
});

// 994,999 of 1,000,000 is 0.5001 % less and 995,000 is exactly 0.5 % less; both round up to 1. A
// market value of zero gives 0 instead of a division by zero.
test.each([
  [960_000n, 1_000_000n, 4],
  [994_999n, 1_000_000n, 1],
  [995_000n, 1_000_000n, 1],
  [1n, 0n, 0],
])('%s instead of %s is %s %% less', (bridgeValue, marketValue, percent) => {
  const failure = new BridgeDepositBelowMarketFailure('', 1n, { bridgeValue, marketValue });
  expect(failure.gapPercent).toBe(percent);
});
