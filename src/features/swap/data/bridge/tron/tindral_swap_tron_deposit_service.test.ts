import { hexToBytes } from '@noble/hashes/utils.js';
import { beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { swapFormattingAsset } from '#/core/swaps/swap_formatting_asset';
import { knownAsset } from '#/core/swaps/testing/known_asset';
import type { TronPlannedCall } from '#/core/wallet/tron/estimate_tron_calls_cost';
import type { TronCallOrder } from '#/core/wallet/tron/stage_tron_call';
import { FakeClock } from '#/platform/clock/fake_clock';
import type { BridgeDeposit } from '../../../domain/bridge/bridge_deposit';
import { pinRouters, scriptedWallet } from '../../../testing/deposit_world';
import { type BridgeScript, scriptedBridge } from '../../../testing/scripted_bridge';
import noteVectors from '../../../testing/swap_note.json';
import vectors from '../../../testing/swap_tron_deposits.json';
import { TindralSwapTronDepositService } from './tindral_swap_tron_deposit_service';

const { composer, deposits, envelope, router, token, wallet: owner } = vectors;

// A real one is new each time.
vi.mock('../bridge_deposit_envelope', async (original) => ({
  ...(await original<typeof import('../bridge_deposit_envelope')>()),
  encryptBridgeEnvelope: async () => hexToBytes(envelope.slice(2)),
}));

const questionOf = (name: string) => vectors.reads.find(({ call }) => call === name)?.data ?? '';
const words = (...numbers: readonly (bigint | string)[]) =>
  numbers.map((number) => BigInt(number).toString(16).padStart(64, '0')).join('');
const payee =
  'ZxBvJDuQjMG9R2j4WnYUhBYNrwZPwuyXrC7FHdVmWqaESgowDvgfWtiXeNGu8Px9B24pkmjsA39fzSSiEQG1ekB225ZnrMTBp';

type Quote = (typeof deposits)[number]['quote'];

let calls: TronCallOrder[];
let plans: (readonly TronPlannedCall[])[];
let allowance: bigint;
let quote: Quote;
let secondQuote: Quote | undefined;
let recipient: string;
let trx: bigint;
beforeEach(async () => {
  await pinRouters({ tron: router });
  [calls, plans, allowance, secondQuote, recipient, trx] = [[], [], 0n, undefined, composer, 10n ** 9n];
  quote = { received: '9997000', fee: '45000000', max: '500000000' };
});

const answerTo = ({ contract, data }: TronCallOrder): string => {
  const selector = data.slice(0, 8);
  if (contract === token) {
    return words(data === questionOf('allowance') ? allowance : 10n ** 12n);
  }
  if (selector === questionOf('quoteDeposit').slice(0, 8)) {
    const { fee, max, received } = quote;
    quote = secondQuote ?? quote;
    return words(received, fee, max);
  }
  return words(
    data === questionOf('ethRecipientAddress') ? recipient : data === questionOf('paused') ? 0n : 4096n,
  );
};

const wallet = {
  callContract: async (question: TronCallOrder) => ({
    isReverted: false,
    message: null,
    resultHex: answerTo(question),
  }),
  estimateCallsCost: async (plan: readonly TronPlannedCall[]) => {
    plans.push(plan);
    return 60_000_000n;
  },
  getAddress: async () => owner,
  sendContractCall: async (call: TronCallOrder) => {
    calls.push(call);
    if (call.contract === token) {
      allowance = BigInt(`0x${call.data.slice(-64)}`);
    }
    return `${calls.length}`;
  },
  trxBalance: async () => trx,
  waitForReceipt: async () => ({ isSuccess: true }),
};

function world(script: BridgeScript = {}) {
  const { client } = scriptedBridge({
    'application-data': () => ({
      rsaPublicKey: noteVectors.publicKey,
      tronDepositRouter: router,
      usdt0Composer: composer.toLowerCase(),
    }),
    'wallet-query-address': ({ body }) => ({ baseAddress: body.address }),
    ...script,
  });
  const { payment, sessions } = scriptedWallet(CoinType.tron, wallet);
  const service = new TindralSwapTronDepositService(client, {
    clock: new FakeClock(),
    openWallet: () => sessions.wallet,
  });
  const deposit = (order: Partial<BridgeDeposit>) =>
    service.executeDeposit({
      from: knownAsset('USDT:TRX'),
      to: knownAsset('TDUSD:ZANO'),
      spendAsset: swapFormattingAsset(knownAsset('USDT:TRX')),
      destination: payee,
      amount: 10_000_000n,
      exactOutput: null,
      acceptedBridgeValue: null,
      payment,
      ...order,
    });
  return { deposit, service };
}

test.each(deposits)('$what', async (vector) => {
  const { amount, exact, exactOutput, gives, stops } = vector;
  ({ quote, secondQuote } = vector);
  allowance = BigInt(vector.allowance);
  const { deposit } = world({ 'fee-estimate': () => exact });
  const done = deposit({
    amount: BigInt(amount),
    exactOutput: exactOutput ? BigInt(exactOutput) : null,
  });
  if (stops) {
    await expect(done).rejects.toThrow(stops);
  } else {
    await done;
    expect(plans[0]?.map(({ energyHint }) => energyHint ?? null)).toEqual(
      gives?.hints.map((hint) => hint && BigInt(hint)),
    );
    expect(calls.at(-1)?.feeLimitCapSun).toBe(300_000_000n);
  }
  const sent = calls.map(({ callValue, contract, data }) => ({
    contract,
    ...(callValue !== undefined && { callValue: `${callValue}` }),
    data,
  }));
  expect(sent).toEqual(gives?.calls ?? vector.calls ?? []);
});

test.each<[string, () => void, BridgeScript, string]>([
  [
    'the router sends to somebody else',
    () => {
      recipient = `0x${'1'.repeat(40)}`;
    },
    {},
    "The bridge's TRON router does not send to the contract the bridge names — nothing was deposited",
  ],
  [
    'the bridge names another router, if only by a letter’s case',
    () => {},
    {
      'application-data': () => ({
        rsaPublicKey: noteVectors.publicKey,
        tronDepositRouter: router.toLowerCase(),
        usdt0Composer: composer,
      }),
    },
    'does not know — nothing was deposited',
  ],
  [
    'there is too little TRX for all of it',
    () => {
      trx = 59_999_999n;
    },
    {},
    'Not enough TRX for the network fees of this deposit',
  ],
])('%s: nothing leaves, not even an approval', async (_, happens, script, message) => {
  happens();
  await expect(world(script).deposit({})).rejects.toThrow(message);
  expect(calls).toEqual([]);
});

test('a fee that nobody has agreed to is not paid after the approval', async () => {
  secondQuote = { ...quote, fee: `${2n * BigInt(quote.fee) + 1n}` };
  await expect(world().deposit({})).rejects.toThrow('The network fee more than doubled');
  expect(calls.map(({ contract }) => contract)).toEqual([token]);
});

test('the quote shows what a deposit costs, also for more than the router takes', async () => {
  const { service } = world();
  const estimate = { networkFee: 60_000_000n, maxAmount: 500_000_000n };
  expect(await service.estimate(600_000_000n)).toEqual(estimate);
  quote = { ...quote, fee: '0' };
  expect(await service.estimate(600_000_000n)).toBeNull();
});
