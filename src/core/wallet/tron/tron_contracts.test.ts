import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { expect, onTestFinished, test, vi } from 'vitest';
import { unusedTronAddress } from '../../address/codecs/unused_tron_address';
import { NativeFeeShortfallException } from '../../error/native_fee_shortfall';
import { BroadcastUncertainException } from '../../error/transaction_errors';
import { decodeAbiUint } from '../accounts/abi_answers';
import { orderOf } from '../payments/payment_under_way';
import { activityOf, totalOf } from '../testing/token_wallet_parts';
import { notAToken } from '../token_contract_info';
import { trx } from './stage_tron_transfer';
import { oneDollar, oneTrx, startTronWorld, usdt } from './testing/tron_world';
import { trc20AllowanceData, trc20ApproveData, trc20TransferData } from './trc20_call_data';
import type { TronFeeQuote } from './tron_fee_quote';
import { parseTronBlock } from './tron_ref_block';
import {
  buildTronTransaction,
  type TronRawTransaction,
  tronTransactionHex,
  tronTransactionId,
} from './tron_transaction';

// The pauses between two tries.
vi.mock('#/toolkit/timers', async (original) => ({
  ...(await original<typeof import('#/toolkit/timers')>()),
  delay: async () => {},
}));

const spender = unusedTronAddress();
const contract = usdt.contract ?? '';
const approval = { contract, data: trc20ApproveData(spender, 7n), purpose: 'approval' } as const;

test('tells tokens from other addresses', async () => {
  const { node, walletWith } = await startTronWorld();
  const wallet = await walletWith({});
  const usdtInfo = { isToken: true, name: 'Tether USD', symbol: 'USDT', decimals: 6 };
  expect(await wallet.describeTokenContract(` ${contract} `)).toEqual(usdtInfo);
  expect(await wallet.describeTokenContract(spender)).toEqual(notAToken);
  await expect(wallet.describeTokenContract('T12')).rejects.toThrow('That is not a valid TRON address');
  node.methods['/wallet/triggerconstantcontract'] = () => ({ Error: 'no' });
  const nameless = { isToken: true, name: null, symbol: null, decimals: null };
  expect(await wallet.describeTokenContract(contract)).toEqual(nameless);
  node.faults = { '/wallet/getcontract': { status: 502 } };
  await expect(wallet.describeTokenContract(contract)).rejects.toThrow(
    'Could not look up the contract: the TRON node answered HTTP 502',
  );
});

test('an approval is sent, followed until it is mined, and can be read', async () => {
  const { mine, walletWith } = await startTronWorld();
  const wallet = await walletWith({ sun: 100n * oneTrx });
  const txId = await wallet.sendContractCall(approval);
  expect((await activityOf(wallet))[0]).toMatchObject({
    assetId: trx.id,
    purpose: 'approval',
    confirmations: 0,
  });
  await mine([wallet]);
  expect(await wallet.waitForReceipt(txId, 1_000)).toEqual({ isSuccess: true });
  const [row] = await activityOf(wallet);
  expect(row).toMatchObject({ amount: -0n, purpose: 'approval', confirmations: 1 });
  expect(row?.fee).toBeGreaterThan(0n);
  const data = trc20AllowanceData(await wallet.getAddress(), spender);
  expect(decodeAbiUint((await wallet.callContract({ contract, data })).resultHex)).toBe(7n);
});

test('a call whose answer is lost is the same one when it is asked for again', async () => {
  const { mine, node, walletWith } = await startTronWorld();
  const wallet = await walletWith({ sun: 100n * oneTrx });
  node.faults = { '/wallet/broadcasthex': { losesAnswer: true } };
  const doubt = await wallet.sendContractCall(approval).catch((error) => error);
  expect(doubt).toBeInstanceOf(BroadcastUncertainException);
  node.faults = {};
  const txId = await wallet.sendContractCall(approval);
  expect(doubt.message).toContain(`No answer to the TRON contract call ${txId}: `);
  await mine([wallet]);
  expect(await activityOf(wallet)).toHaveLength(2);
});

test("a contract's refusal comes with its reason, and a poor caller learns what is missing", async () => {
  const { chain, mine, walletWith } = await startTronWorld();
  const wallet = await walletWith({ sun: oneTrx });
  const data = trc20TransferData(spender, 1n);
  expect(await wallet.callContract({ contract, data })).toMatchObject({
    isReverted: true,
    message: 'balance exceeded',
  });
  await expect(wallet.sendContractCall({ contract, data })).rejects.toThrow(
    'The contract refused this call: balance exceeded',
  );
  const shortfall = await wallet.sendContractCall(approval).catch((error) => error);
  expect(shortfall).toBeInstanceOf(NativeFeeShortfallException);
  const cost = await wallet.estimateCallsCost([approval]);
  expect(shortfall.missing).toBe(cost);
  // The free bandwidth is enough for one of them.
  expect(
    await wallet.estimateCallsCost([approval, { ...approval, callValue: 5n, energyHint: 50_000n }]),
  ).toBeGreaterThan(2n * cost);

  // Whoever made the contract pays nine tenths, as long as there is energy.
  const terms = chain.contracts.get(contract);
  Object.assign(terms ?? {}, { consume_user_resource_percent: 10 });
  Object.assign(chain.accounts.get(terms?.origin_address ?? '')?.resources ?? {}, {
    EnergyLimit: 10_000_000,
  });
  const caller = await walletWith({ sun: 100n * oneTrx }, '/support/wallet_2');
  expect(await caller.estimateCallsCost([approval])).toBeLessThan(cost / 9n);
  await mine([wallet]);
  expect(await wallet.trxBalance()).toBe(oneTrx);
});

test("a web page's transaction is priced, signed and followed", async () => {
  const { chain, mine, node, walletWith } = await startTronWorld();
  const wallet = await walletWith({ sun: 100n * oneTrx, dollars: oneDollar });
  const owner = await wallet.getAddress();
  const plan = {
    owner,
    block: {
      number: 0,
      timestampMs: chain.timeOf(chain.height),
      refBlockBytes: new Uint8Array(2),
      refBlockHash: new Uint8Array(8),
    },
    timestampMs: 1,
  };
  const transfer = (to: string, amount: bigint) =>
    buildTronTransaction({ ...plan, contract: { type: 'TransferContract', to, amount } });
  const call = (data: string, feeLimitSun: bigint) => {
    const trigger = {
      type: 'TriggerSmartContract',
      contract,
      data: hexToBytes(data),
      callValue: 0n,
    } as const;
    return buildTronTransaction({ ...plan, contract: trigger, feeLimitSun });
  };
  const raw = transfer(spender, oneTrx);
  const quote = await wallet.quoteDappTransaction(raw);
  expect(quote).toMatchObject({ totalSun: 1_100_000n, ceilingSun: null, isFree: false });
  await expect(wallet.quoteDappTransaction(transfer(owner, 1n))).rejects.toThrow('to your own address');
  await expect(wallet.quoteDappTransaction(transfer(spender, 100n * oneTrx))).rejects.toThrow(
    'Not enough TRX for this transaction plus the network fee',
  );
  await expect(wallet.quoteDappTransaction(call(approval.data, 1n))).rejects.toThrow(
    'The fee limit this dApp set',
  );
  await expect(
    wallet.quoteDappTransaction(call(trc20TransferData(spender, 2n * oneDollar), 10n ** 8n)),
  ).rejects.toThrow('This transaction would fail on chain: balance exceeded');
  expect((await wallet.quoteDappTransaction(call(approval.data, 10n ** 8n))).ceilingSun).toBe(10n ** 8n);

  const row = { amount: oneTrx, assetId: trx.id, purpose: null, toSelf: false };
  const page = { rawBytes: raw.bytes, expirationMs: raw.expirationMs, quote, row, pageOrder: 'a payment' };
  const signature = await wallet.signDappTransaction(page);
  expect(await wallet.signDappTransaction(page)).toBe(signature);
  expect(signature).toMatch(/^[0-9a-f]{128}(1b|1c)$/);
  expect(await activityOf(wallet)).toMatchObject([{ amount: -oneTrx, confirmations: 0 }, {}, {}]);
  expect(node.requests).not.toContain('/wallet/broadcasthex');
  expect(tronTransactionId(raw.bytes)).toHaveLength(64);
  expect(bytesToHex(raw.bytes)).not.toContain(signature);
  await mine([wallet]);
});

test('whoever signs the same for a web page again learns what became of the first', async () => {
  const { chain, clock, mine, node, walletAt, walletWith } = await startTronWorld();
  const first = await walletWith({ sun: 100n * oneTrx });
  const ask = async (method: string, body = {}) => {
    const request = { method: 'POST', body: JSON.stringify(body) };
    return (await fetch(`${node.url}/wallet/${method}`, request)).json();
  };
  const owner = await first.getAddress();
  const row = { amount: oneTrx, assetId: trx.id, purpose: null, toSelf: false };
  /** As a page builds it each time anew. */
  const build = async (pageOrder: string) => {
    const block = parseTronBlock(await ask('getnowblock'));
    const payment = { type: 'TransferContract', to: spender, amount: oneTrx } as const;
    clock.advance(1);
    const raw = buildTronTransaction({ owner, block, contract: payment, timestampMs: clock.now() });
    const quote = { totalSun: 0n } as TronFeeQuote;
    return { raw, rawBytes: raw.bytes, expirationMs: raw.expirationMs, quote, row, pageOrder };
  };
  const byHand = { amount: oneTrx, asset: trx, destination: spender };
  const sent = { ...(await build('pay the shop')), order: orderOf(byHand) };
  expect(await first.earlierDappTransaction(sent)).toBeNull();
  const signature = await first.signDappTransaction(sent);
  await first.signDappTransaction(await build('pay the baker'));
  await first.close();

  const wallet = walletAt();
  await wallet.open();
  await wallet.startSync();
  const again = await build('pay the shop');
  expect(await wallet.earlierDappTransaction(again)).toBe('open');
  expect(await wallet.earlierDappTransaction(sent)).toBeNull(); // The same bytes can't pay twice.
  const { raw } = sent;
  const broadcast = async (raw: TronRawTransaction, signature: string) => {
    const transaction = tronTransactionHex({ raw, txId: '', signature: hexToBytes(signature) });
    expect(await ask('broadcasthex', { transaction })).toMatchObject({ result: true });
    await chain.mine();
  };
  await broadcast(raw, signature);
  expect(await wallet.earlierDappTransaction(again)).toBe('landed');

  expect(await activityOf(wallet)).toHaveLength(3);
  await mine([wallet], 120);
  expect(await wallet.earlierDappTransaction(await build('pay the baker'))).toBeNull();
  expect(await activityOf(wallet)).toMatchObject([{ amount: -oneTrx }, {}]);
  // The page was gone before it could tell of the payment.
  await expect(wallet.buildRatePricedTransfer(byHand)).rejects.toThrow('has left, though nobody said so');
  expect(await wallet.buildRatePricedTransfer(byHand)).toMatchObject({ amount: oneTrx });
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const payShop = async () => {
    const next = { ...(await build('pay the shop')), order: orderOf(byHand) };
    await broadcast(next.raw, await wallet.signDappTransaction(next));
    await mine([wallet], 1);
  };
  // Of the next one it can, and may say that it has failed.
  await payShop();
  await expect(wallet.buildRatePricedTransfer(byHand)).rejects.toThrow('has left, though nobody said so');
  await payShop();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(await wallet.buildRatePricedTransfer(byHand)).toMatchObject({ amount: oneTrx });
});

test('who has signed a payment for a page is not paid again by hand unasked while the page can still send it', async () => {
  const { chain, mine, walletWith } = await startTronWorld();
  const wallet = await walletWith({ sun: 100n * oneTrx });
  const payment = { amount: oneTrx, asset: trx, destination: spender };
  const sign = (text: string) =>
    wallet.signDappTransaction({
      rawBytes: new TextEncoder().encode(text),
      expirationMs: chain.timeOf(chain.height) + 60_000,
      quote: { totalSun: 0n } as TronFeeQuote,
      row: { amount: oneTrx, assetId: trx.id, purpose: null, toSelf: false },
      pageOrder: 'pay the shop',
      order: orderOf(payment),
    });
  await sign('first');
  await expect(wallet.buildRatePricedTransfer(payment)).rejects.toThrow('may still arrive');
  await sign('second'); // The page's own sheet has told of the first.
  await mine([wallet], 40);
  expect(await activityOf(wallet)).toHaveLength(1); // It has sent neither.
  expect(await wallet.buildRatePricedTransfer(payment)).toMatchObject({ amount: oneTrx });
});

test("a page's transaction that claims to expire in a thousand years is given up with the block that it names", async () => {
  const { mine, walletAt, walletWith } = await startTronWorld();
  const first = await walletWith({ sun: 100n * oneTrx });
  const row = { amount: oneTrx, assetId: trx.id, purpose: null, toSelf: false };
  await first.signDappTransaction({
    rawBytes: Uint8Array.of(1),
    expirationMs: Number(2n ** 63n - 1n),
    quote: { totalSun: 0n } as TronFeeQuote,
    row,
    pageOrder: '',
  });
  await first.close();
  const wallet = walletAt();
  await wallet.open();
  expect(await activityOf(wallet)).toHaveLength(2);
  await mine([wallet], 87_000);
  expect(await activityOf(wallet)).toHaveLength(1);
});

test('what a page had signed and never sent is gone a minute after it has expired', async () => {
  const { chain, mine, walletWith } = await startTronWorld();
  const wallet = await walletWith({ sun: 100n * oneTrx });
  await wallet.signDappTransaction({
    rawBytes: Uint8Array.of(1),
    expirationMs: chain.timeOf(chain.height) + 60_000,
    quote: { totalSun: 0n } as TronFeeQuote,
    row: { amount: oneTrx, assetId: trx.id, purpose: null, toSelf: false },
    pageOrder: 'pay the shop',
  });
  await mine([wallet], 30);
  expect(await totalOf(wallet)).toBe(99n * oneTrx); // Its block could still be undone.
  await mine([wallet], 10);
  expect([await totalOf(wallet), await activityOf(wallet)]).toMatchObject([100n * oneTrx, [{}]]);
});
