import { hexToBytes } from '@noble/hashes/utils.js';
import { beforeEach, expect, test, vi } from 'vitest';
import { AssetBalance } from '#/core/assets/asset_balance';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import {
  BroadcastUncertainException,
  ContractRevertException,
  OutdatedTransactionException,
  TransactionException,
} from '#/core/error/transaction_errors';
import { swapFormattingAsset } from '#/core/swaps/swap_formatting_asset';
import { knownAsset } from '#/core/swaps/testing/known_asset';
import type { JsonObject } from '#/core/utils/json_object';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { FakeClock } from '#/platform/clock/fake_clock';
import {
  type BridgeDeposit,
  BridgeDepositBelowMarketException,
  BridgeDepositUncertainException,
} from '../../../domain/bridge/bridge_deposit';
import { TindralDollarBridge } from '../../../domain/bridge/tindral_dollar_bridge';
import { pinRouters, scriptedWallet } from '../../../testing/deposit_world';
import { type BridgeScript, scriptedBridge } from '../../../testing/scripted_bridge';
import vectors from '../../../testing/swap_ethereum_deposits.json';
import noteVectors from '../../../testing/swap_note.json';
import { liveDepositRoute } from './live_deposit_route';
import { TindralSwapDepositService } from './tindral_swap_deposit_service';

const { deposits, envelope, now, registry, reverts, router, vault, wallet: owner } = vectors;

const notes: JsonObject[] = [];
// A real one is new each time.
vi.mock('../bridge_deposit_envelope', async (original) => ({
  ...(await original<typeof import('../bridge_deposit_envelope')>()),
  encryptBridgeEnvelope: async (text: string) => {
    notes.push(JSON.parse(text));
    return hexToBytes(envelope.slice(2));
  },
}));

const questionOf = (name: string) => vectors.reads.find(({ call }) => call === name)?.data ?? '';
const words = (...numbers: readonly (bigint | string)[]) =>
  `0x${numbers.map((number) => BigInt(number).toString(16).padStart(64, '0')).join('')}`;
const payee =
  'ZxBvJDuQjMG9R2j4WnYUhBYNrwZPwuyXrC7FHdVmWqaESgowDvgfWtiXeNGu8Px9B24pkmjsA39fzSSiEQG1ekB225ZnrMTBp';

interface Call {
  readonly data: string;
  readonly to: string;
  readonly valueWei?: bigint;
}

let calls: Call[];
let allowance: bigint;
let feed: { readonly answer: string; readonly updatedAt: number } | undefined;
let answers: Map<string, string>;
let send: (call: Call) => Promise<string>;
beforeEach(async () => {
  await pinRouters({ ethereum: router });
  [notes.length, calls, allowance, feed, answers] = [0, [], 0n, undefined, new Map()];
  send = async (call) => {
    calls.push(call);
    if (call.data.startsWith('0x095ea7b3')) {
      allowance = BigInt(`0x${call.data.slice(-64)}`);
    }
    return `0x${calls.length}`;
  };
});

const callContract = async ({ data, to }: Call) => {
  const named = answers.get(data);
  if (named !== undefined) {
    return named;
  }
  switch (data.slice(0, 10)) {
    case questionOf('VAULT').slice(0, 10):
      return words(vault);
    case questionOf('authorizedDepositors').slice(0, 10):
      return words(to === vault.toLowerCase() && data === questionOf('authorizedDepositors') ? 1n : 0n);
    case questionOf('maxPayloadBytes').slice(0, 10):
      return words(4096n);
    case questionOf('allowance').slice(0, 10):
      return words(data === questionOf('allowance') ? allowance : 0n);
    case questionOf('latestRoundData').slice(0, 10):
      return feed ? words(1n, feed.answer, 1n, BigInt(feed.updatedAt), 1n) : '0x';
    case '0x70a08231':
      return words(10n ** 18n);
    default:
      return words(0n);
  }
};

function world(script: BridgeScript = {}) {
  const { client, questions } = scriptedBridge({
    'application-data': () => ({
      rsaPublicKey: noteVectors.publicKey,
      routerContractV2: router.toLowerCase(),
    }),
    'wallet-query-address': ({ body }) => ({ baseAddress: body.address }),
    'deposit-tokens': () => ({ payload: [] }),
    ...script,
  });
  const { payment, sessions } = scriptedWallet(CoinType.ethereum, {
    callContract,
    getAddress: async () => owner,
    getBalances: async () => new Map(),
    estimateFeeRates: async () => ({ normal: 2 }),
    sendContractCall: (call: Call) => send(call),
    waitForReceipt: async () => ({ isSuccess: true }),
  });
  const clock = new FakeClock(now);
  const service = new TindralSwapDepositService(client, clock);
  const deposit = (order: Partial<BridgeDeposit> & { readonly amount: bigint }, from = 'USDC:ETH') =>
    service.executeDeposit({
      from: knownAsset(from),
      to: knownAsset('TDUSD:ZANO'),
      spendAsset: swapFormattingAsset(knownAsset(from)),
      destination: payee,
      exactOutput: null,
      acceptedBridgeValue: null,
      payment,
      ...order,
    });
  return { clock, deposit, payment, questions, sessions };
}

test.each(deposits)('$from: $what', async (vector) => {
  const { amount, exact, from, gives, stops, to } = vector;
  const { exactOutput, acceptedBridgeValue, bridgeValue, marketValue } = vector;
  ({ feed } = vector);
  allowance = BigInt(vector.allowance ?? 0);
  const row = vector.registry && {
    symbol: 'USDT',
    chain: 'ETHEREUM',
    address: knownAsset('USDT:ETH').assetId?.split(':')[1],
    decimals: 6,
    poolType: 'V3',
    ...vector.registry,
  };
  const { deposit } = world({
    'deposit-tokens': () => ({ payload: row ? [row] : [] }),
    'fee-estimate': ({ body }) =>
      body.outputAmount === undefined
        ? (vector.estimate ?? { estimatedOutput: 9.5, zanoPrice: 10, maxZanoPayoutTdusd: 5_000 })
        : exact,
  });
  const done = deposit(
    {
      amount: BigInt(amount),
      to: knownAsset(to),
      exactOutput: exactOutput ? BigInt(exactOutput) : null,
      acceptedBridgeValue: acceptedBridgeValue ? BigInt(acceptedBridgeValue) : null,
    },
    from,
  );
  if (!gives) {
    const error = await done.catch((thrown: unknown) => thrown);
    expect(error).toMatchObject({ message: stops });
    expect(error instanceof BridgeDepositBelowMarketException && error.values).toEqual(
      bridgeValue ? { bridgeValue: BigInt(bridgeValue), marketValue: BigInt(marketValue ?? 0) } : false,
    );
    expect(calls).toEqual([]);
    return;
  }
  const { spentAmount = null } = gives as { readonly spentAmount?: string };
  expect(await done).toMatchObject({ spentAmount: spentAmount && BigInt(spentAmount) });
  expect(
    calls.map(({ data, to: contract, valueWei }) => ({
      to: contract,
      ...(valueWei !== undefined && { value: `${valueWei}` }),
      data,
    })),
  ).toEqual(gives.calls);
  expect(notes).toMatchObject([{ ...gives.note, zanoAddress: payee, ethAccount: owner }]);
});

test.each(registry)('$from in the bridge’s list: $what', async ({ from, gives, rows, stops }) => {
  const { client } = scriptedBridge({ 'deposit-tokens': () => ({ payload: rows }) });
  const route = TindralDollarBridge.depositRouteOf(knownAsset(from)) ?? expect.fail(from);
  const live = liveDepositRoute(client, route);
  if (stops) {
    await expect(live).rejects.toThrow(stops);
  } else {
    expect(await live).toEqual({ ...route, ...gives });
  }
});

test.each(reverts)('the router refuses with $error', async ({ message, selector }) => {
  send = async () => {
    throw new ContractRevertException('reverted', `${selector.toUpperCase().replace('X', 'x')}00`);
  };
  allowance = 100n;
  await expect(world().deposit({ amount: 100n })).rejects.toThrow(message);
});

const dollars = 100_000_000n;
const stranger = payee.replace('ZxBv', 'ZxBw');

test.each<[string, BridgeScript, Partial<BridgeDeposit>, string]>([
  [
    'the bridge names another payee',
    { 'wallet-query-address': () => ({ baseAddress: stranger }) },
    {},
    'The bridge named another Zano address than yours, so nothing was sent. Try again later.',
  ],
  [
    'the payee has a payment ID, which would be lost',
    {},
    { destination: payee.replace('ZxBv', 'iZBv') },
    'USDC swaps pay a regular Zano address — use one without a payment ID',
  ],
  [
    'the bridge names another contract',
    { 'application-data': () => ({ rsaPublicKey: noteVectors.publicKey, routerContractV2: vault }) },
    {},
    'The bridge named a deposit contract this version of the wallet does not know — nothing was deposited. Update the app and try again',
  ],
  [
    'the bridge’s key is none',
    { 'application-data': () => ({ rsaPublicKey: 'AAAA', routerContractV2: router }) },
    {},
    'bridge RSA key failed to parse',
  ],
  [
    'something else is to be received',
    {},
    { to: knownAsset('BTCX:ZANO') },
    'The bridge cannot pay a deposit out in BTCX',
  ],
])('%s: nothing leaves, not even an approval', async (_, script, order, message) => {
  await expect(world(script).deposit({ amount: dollars, ...order })).rejects.toThrow(message);
  expect(calls).toEqual([]);
});

test('without a pinned contract nothing is deposited, whatever the bridge says', async () => {
  await pinRouters({});
  await expect(world({}).deposit({ amount: dollars })).rejects.toThrow(
    'does not know — nothing was deposited',
  );
  expect(calls).toEqual([]);
});

test.each<[string, bigint, string]>([
  ['paused', 1n, 'Bridge deposits are paused right now — try again later'],
  ['VAULT', 0n, 'The bridge router did not answer its vault'],
  ['authorizedDepositors', 0n, 'The bridge vault does not currently accept deposits from its router'],
  ['maxPayloadBytes', 46n, 'The deposit note is larger than the bridge accepts (47 > 46 bytes)'],
])('the chain says no by "%s": nothing leaves', async (call, answer, message) => {
  answers.set(questionOf(call), words(answer));
  await expect(world().deposit({ amount: dollars })).rejects.toThrow(message);
  expect(calls).toEqual([]);
});

test('after a doubt about an approval nothing was deposited, and the next try goes on from there', async () => {
  const { deposit } = world();
  const approve = send;
  send = async (call) => {
    await approve(call);
    throw new BroadcastUncertainException('no answer', '0x1');
  };
  const doubt = await deposit({ amount: dollars }).catch((error: unknown) => error);
  expect(doubt).toEqual(
    new TransactionException(
      'The token approval has not been confirmed yet — nothing was deposited. Try again in a minute',
    ),
  );
  send = approve;
  await deposit({ amount: dollars });
  expect(calls.map(({ to }) => to)).toEqual([vectors.deposits[0]?.gives?.calls[0]?.to, router]);
});

test('a deposit without an answer can be followed by its note', async () => {
  const { deposit } = world();
  allowance = dollars;
  send = async () => {
    throw new BroadcastUncertainException('no answer', '0x1');
  };
  const orders: string[] = [];
  const onOrder = async (id: string) => void orders.push(id);
  const doubt = await deposit({ amount: dollars, onOrder }).catch((error: unknown) => error);
  const orderId = `deposit:${notes[0]?.uuid}`;
  expect(doubt).toEqual(new BridgeDepositUncertainException('no answer', '0x1', orderId));
  expect(orders).toEqual([orderId]);
});

test('the app locks while the deposit leaves: it is not lost', async () => {
  const { deposit, sessions } = world();
  allowance = dollars;
  send = async () => {
    sessions.lock();
    return '0x1';
  };
  expect(await deposit({ amount: dollars })).toMatchObject({
    orderId: `deposit:${notes[0]?.uuid}`,
    txId: '0x1',
  });
});

test('an order that nobody could write down is not paid', async () => {
  allowance = dollars;
  const onOrder = () => Promise.reject(new Error('disk full'));
  await expect(world().deposit({ amount: dollars, onOrder })).rejects.toThrow('disk full');
  expect(calls).toEqual([]);
});

test.each<[string, (world_: ReturnType<typeof world>) => void]>([
  ['the app is locked', ({ sessions }) => sessions.lock()],
  [
    'another wallet opens',
    ({ sessions }) => sessions.begin('wallet_2', FakeLifecycleWallet.opened(CoinType.ethereum)),
  ],
])('%s while the approval is mined: the deposit ends there', async (_, happens) => {
  const place = world();
  const approve = send;
  send = async (call) => {
    const txId = await approve(call);
    setTimeout(() => happens(place));
    await new Promise((resolve) => setTimeout(resolve, 5));
    return txId;
  };
  await expect(place.deposit({ amount: dollars })).rejects.toThrow('nothing was deposited');
  expect(calls).toHaveLength(1);
});

test('the device sleeps for a day while the approval is mined: nobody waits for the deposit any more', async () => {
  const { clock, deposit } = world();
  const approve = send;
  send = async (call) => {
    clock.advance(86_400_000);
    return approve(call);
  };
  await expect(deposit({ amount: dollars })).rejects.toBeInstanceOf(OutdatedTransactionException);
  expect(calls).toHaveLength(1);
});

test('what moves while an approval is mined is looked at again', async () => {
  const exact = deposits.find(({ what }) => what.startsWith('USDT at a fixed rate'))?.exact;
  let inputAmount = exact?.inputAmount;
  const { deposit } = world({ 'fee-estimate': () => ({ ...exact, inputAmount }) });
  const approve = send;
  send = async (call) => {
    inputAmount = '100.3';
    return approve(call);
  };
  const order = { amount: 100_223_580n, exactOutput: 1_000_000n };
  await expect(deposit(order, 'USDT:ETH')).rejects.toThrow(
    'The price moved and this amount no longer covers',
  );
  expect(calls).toHaveLength(1);
});

test('an approval that a poor wallet could not use is not paid for', async () => {
  const place = world();
  const ether = nativeAsset(CoinType.ethereum);
  const few = new AssetBalance({ asset: ether, total: 9n * 10n ** 14n, unlocked: 9n * 10n ** 14n });
  Object.assign(place.payment.session.wallet, { getBalances: async () => new Map([[ether.id, few]]) });
  await expect(place.deposit({ amount: dollars })).rejects.toThrow('Not enough ETH');
  expect(calls).toEqual([]);
});
