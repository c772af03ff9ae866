import { expect, onTestFinished, test, vi } from 'vitest';
import { FakeClock } from '#/platform/clock/fake_clock';
import { FakeFileSystem } from '#/platform/files/fake_file_system';
import { delay } from '#/toolkit/timers';
import { AssetBalance } from '../../assets/asset_balance';
import { nativeAsset } from '../../assets/native_asset';
import { CoinType } from '../../coins/coin_type';
import { NetworkException } from '../../error/exceptions';
import { SendBlockedException } from '../../error/send_blocked';
import {
  ArrivedPaymentException,
  BroadcastUncertainException,
  OutdatedTransactionException,
  RepeatedPaymentException,
  TransactionException,
} from '../../error/transaction_errors';
import { newPayment, PaymentFile, type StoredPayment } from './payment_file';
import { orderOf, type PaymentFate, type PaymentNews, type PaymentTerms, wishOf } from './payment_under_way';
import { type PaymentChain, PaymentsUnderWay } from './payments_under_way';

const coin = nativeAsset(CoinType.tron);
const payee = 'TLyqzVGLV1srkB7dToTAEqgDSfPtXRJZYH';
const otherPayee = 'TJRabPrwbZy45sbavfcjinPJC18kjpRTv8';
const filePath = '/support/wallet_1.payments.json';
const minuteMs = 60_000;
const hourMs = 60 * minuteMs;
const dayMs = 24 * hourMs;
const begin = Date.UTC(2026, 0, 1);
const lost = new BroadcastUncertainException('no answer');
const refused = new TransactionException('the node refuses it');

const orderTo = (destination: string, amount = 1_000n) => orderOf({ amount, asset: coin, destination });

/** A chain that does with each payment what a test tells it, and wallets over one file. */
function startChain(traits: Partial<PaymentChain<StoredPayment>> = {}) {
  const files = new FakeFileSystem();
  const clock = new FakeClock();
  const fates = new Map<string, PaymentNews<StoredPayment>>();
  const chain = {
    clock,
    files,
    /** What was handed over. */
    taken: [] as string[],
    /** Thrown by each payment that is handed over. */
    trouble: null as Error | null,
    /** The block of the balances that the wallet has. */
    readAt: 0,
    say(txId: string, fate: PaymentFate, landedAt: number | null = null): void {
      fates.set(txId, { fate, landedAt });
    },
    async open() {
      let isClosed = false;
      const book = new PaymentFile(files, '/support/wallet_1', () => isClosed);
      await book.open();
      const payments = new PaymentsUnderWay<StoredPayment>({
        coin: CoinType.tron,
        clock,
        book,
        async handOver({ raw }) {
          chain.taken.push(raw);
          if (chain.trouble) {
            throw chain.trouble;
          }
          return true;
        },
        newsOf: async (asked) => asked.map(({ txId }) => fates.get(txId) ?? { fate: 'open' }),
        readAt: () => chain.readAt,
        onNews: () => {},
        ...traits,
      });
      return Object.assign(payments, {
        async close() {
          await book.settled();
          isClosed = true;
        },
      });
    },
  };
  return chain;
}

const wishFor = (
  paysFor: string,
  { destination = payee, ...terms }: PaymentTerms & { destination?: string } = {},
) => wishOf({ amount: 1_000n, asset: coin, destination, paysFor, ...terms });

function payment(txId: string, order = orderTo(payee), sentAt = begin): StoredPayment {
  const row = { assetId: coin.id, amount: 1_000n, feeAtomic: 10n, purpose: null };
  return newPayment({ txId, order, sentAt, raw: `bytes of ${txId}`, limit: 1, row });
}

const rowsOf = (payments: PaymentsUnderWay<StoredPayment>) =>
  payments.rows.map(({ amount, confirmations, purpose, txId }) => ({ txId, amount, confirmations, purpose }));

const totalOf = (payments: PaymentsUnderWay<StoredPayment>) =>
  payments
    .without(new Map([[coin.id, new AssetBalance({ asset: coin, total: 5_000n, unlocked: 5_000n })]]))
    .get(coin.id)?.total;

test('what can not be written down does not leave', async () => {
  const chain = startChain();
  const payments = await chain.open();
  chain.files.fail = () => new Error('ENOSPC');
  await expect(payments.send(payment('a'))).rejects.toBeInstanceOf(SendBlockedException);
  expect(chain.taken).toEqual([]);
  expect(payments.all).toEqual([]);
});

test('what was refused shows nowhere, unless the disk still has it and sends it again at the next opening', async () => {
  const chain = startChain();
  const payments = await chain.open();
  chain.trouble = refused;
  await expect(payments.send(payment('a', wishFor('swap 1').order))).rejects.toBe(refused);
  expect([rowsOf(payments), totalOf(payments), payments.whatBecameOf('swap 1')]).toEqual([[], 5_000n, null]);
  let writes = 0;
  chain.files.fail = (operation) => {
    writes += operation === 'writeText' ? 1 : 0;
    return writes > 1 ? new Error('ENOSPC') : null;
  };
  await expect(payments.send(payment('b'))).rejects.toEqual(
    expect.objectContaining({ constructor: BroadcastUncertainException, txId: 'b' }),
  );
  expect(rowsOf(payments)).toMatchObject([{ txId: 'b' }]);
});

test('what was refused and arrives all the same is not paid again, also when the wallet was closed in between', async () => {
  const chain = startChain();
  const first = await chain.open();
  chain.trouble = refused;
  await expect(first.send(payment('a'))).rejects.toBe(refused);
  await first.close();
  chain.trouble = null;
  const payments = await chain.open();
  expect(await payments.admit(orderTo(payee))).toBeNull();
  expect(chain.taken).toEqual(['bytes of a']); // Nobody sends it again.
  chain.say('a', 'landed', 5);
  await expect(payments.admit(orderTo(payee))).rejects.toEqual(new ArrivedPaymentException('a'));
  expect(rowsOf(payments)).toMatchObject([{ txId: 'a', purpose: null }]);
  expect(await payments.admit(orderTo(payee))).toBeNull();
});

test('a refused payment is forgotten once it can not arrive, and stops nobody who has paid the same since', async () => {
  const chain = startChain();
  const payments = await chain.open();
  chain.trouble = refused;
  await expect(payments.send(payment('a'))).rejects.toBe(refused);
  chain.trouble = null;
  await payments.send(payment('b'));
  expect(await payments.admit(orderTo(payee))).toBeNull();
  chain.say('a', 'void');
  await payments.follow();
  expect(payments.all).toMatchObject([{ txId: 'b' }]);
});

test('a refused payment that arrives in the place of the next one stands for that one, however many follow', async () => {
  const chain = startChain();
  const payments = await chain.open();
  chain.trouble = refused;
  await expect(payments.send(payment('a'))).rejects.toBe(refused);
  chain.trouble = null;
  await payments.send(payment('b'));
  await payments.send(payment('c'));
  chain.say('a', 'landed', 5);
  chain.say('b', 'void');
  await payments.follow();
  expect(rowsOf(payments)).toMatchObject([
    { txId: 'c', purpose: null },
    { txId: 'a', purpose: null },
  ]);
});

test('a refused payment that is tried again out of reach, and arrives all the same, is not paid again', async () => {
  const chain = startChain();
  const payments = await chain.open();
  for (const trouble of [
    refused,
    new NetworkException('offline'),
    new OutdatedTransactionException('used'),
  ]) {
    chain.trouble = trouble;
    await expect(payments.send(payment('a'))).rejects.toBe(trouble);
  }
  chain.say('a', 'landed', 5);
  await expect(payments.admit(orderTo(payee))).rejects.toEqual(new ArrivedPaymentException('a'));
});

test('whoever pays for something at the third try, and then once more, is stopped once', async () => {
  const chain = startChain();
  const payments = await chain.open();
  const { order } = wishFor('swap 1');
  chain.trouble = refused;
  await payments.send(payment('a', order)).catch(() => {});
  await payments.send(payment('b', order)).catch(() => {});
  chain.trouble = null;
  await payments.send(payment('c', order));
  await expect(payments.admit(order)).rejects.toEqual(new ArrivedPaymentException('c'));
  expect(await payments.admit(order)).toBeNull();
});

test.each<[string, string]>([
  ['the same', orderTo(payee)],
  ['what was typed in dollars, a minute later', orderTo(payee, 1_090n)],
  ['with a scheme before the address', orderTo(` tron:${payee}`)],
])('after a doubt, %s is not paid a second time', async (_, again) => {
  const chain = startChain();
  const payments = await chain.open();
  chain.trouble = lost;
  await expect(payments.send(payment('a'))).rejects.toMatchObject({ txId: 'a' });
  await expect(payments.admit(again)).rejects.toEqual(new RepeatedPaymentException('a may still arrive'));
  chain.trouble = null;
  await expect(payments.admit(again)).rejects.toEqual(new ArrivedPaymentException('a'));
  expect(new Set(chain.taken)).toEqual(new Set(['bytes of a']));
  // Whoever has read that may well pay twice.
  expect(await payments.admit(again)).toBeNull();
});

test.each<[string, string]>([
  ['another amount', orderTo(payee, 2_000n)],
  ['somebody else', orderTo(otherPayee)],
  ['an address that only differs in its letters', orderTo(payee.replace('q', 'Q'))],
  ['another coin', orderOf({ amount: 1_000n, asset: { id: 'tron:usdt' }, destination: payee })],
])('a doubt keeps nobody from paying %s', async (_, other) => {
  const chain = startChain();
  const payments = await chain.open();
  chain.trouble = lost;
  await payments.send(payment('a')).catch(() => {});
  expect(await payments.admit(other)).toBeNull();
});

test('an order is paid once, whoever is paid for it, until somebody has read what became of it', async () => {
  const chain = startChain();
  const payments = await chain.open();
  const [first, second] = [wishFor('swap 1'), wishFor('swap 1', { destination: otherPayee })];
  expect(payments.whatBecameOf('swap 1')).toBeNull();
  chain.trouble = lost;
  const sending = payments.send({ ...payment('a'), ...first }).catch(() => {});
  // It can still be refused, and then nobody may have noted its id.
  expect(payments.whatBecameOf('swap 1')).toEqual({ kind: 'leaving', txId: '' });
  await sending;
  expect(payments.whatBecameOf('swap 1')).toEqual({ kind: 'leaving', txId: 'a' });
  await expect(payments.admit(second.order)).rejects.toEqual(
    new RepeatedPaymentException('a may still arrive'),
  );
  expect(await payments.admit(wishFor('swap 2').order)).toBeNull();
  chain.trouble = null;
  chain.clock.advance(minuteMs);
  await payments.follow();
  expect(payments.whatBecameOf('swap 1')).toEqual({ kind: 'sent', txId: 'a' });
  await payments.close();

  const again = await chain.open();
  await expect(again.admit(second.order)).rejects.toEqual(new ArrivedPaymentException('a'));
  expect(await again.admit(second.order)).toBeNull();
  await again.send({ ...payment('b'), ...second });
  // That one was told as sent, and the swap is paid all the same.
  await expect(again.admit(first.order)).rejects.toEqual(new ArrivedPaymentException('b'));
});

test('who has paid the payee of an order by hand hears of it before the order is paid', async () => {
  const chain = startChain();
  const payments = await chain.open();
  await payments.send(payment('a'));
  expect(await payments.admit(orderTo(payee))).toBeNull();
  expect(await payments.admit(wishFor('sale 1', { destination: otherPayee }).order)).toBeNull();
  const { order } = wishFor('sale 1');
  await expect(payments.admit(order)).rejects.toEqual(new ArrivedPaymentException('a'));
  expect(await payments.admit(order)).toBeNull();
});

test('a bill can be paid again by another order, but after a doubt not unasked', async () => {
  const chain = startChain();
  const payments = await chain.open();
  const [first, second, third] = ['order 1', 'order 2', 'order 3'].map((key) =>
    wishFor(key, { bill: 'rent' }),
  );
  await payments.send({ ...payment('a'), ...first });
  expect(await payments.admit(second?.order ?? '')).toBeNull();
  chain.trouble = lost;
  await payments.send({ ...payment('b'), ...second }).catch(() => {});
  chain.say('b', 'void');
  await payments.follow();
  expect(['order 1', 'order 2'].map((key) => payments.whatBecameOf(key)?.kind)).toEqual(['sent', 'unsent']);
  await payments.send({ ...payment('c'), ...second }).catch(() => {});
  await expect(payments.admit(third?.order ?? '')).rejects.toBeInstanceOf(RepeatedPaymentException);
});

test('a bill is the same one at a new rate, and what pays its next order leaves the first one unpaid', async () => {
  const chain = startChain();
  const payments = await chain.open();
  const first = wishFor('order 1', { bill: 'swap A B 1000' });
  const second = wishFor('order 2', { bill: 'swap A B 1050', destination: otherPayee });
  const other = wishFor('order 3', { bill: 'swap A C 1000', destination: otherPayee });
  chain.trouble = lost;
  await payments.send({ ...payment('a'), ...first }).catch(() => {});
  expect(await payments.admit(other.order)).toBeNull();
  await expect(payments.admit(second.order)).rejects.toMatchObject({ isForOther: true });
  chain.trouble = null;
  await expect(payments.admit(second.order)).rejects.toMatchObject({ txId: 'a', isForOther: true });
  expect(await payments.admit(second.order)).toBeNull();
  await payments.send({ ...payment('b'), ...second });
  await payments.giveUp(payment('a'), 'b');
  expect(['order 1', 'order 2'].map((key) => payments.whatBecameOf(key))).toEqual([
    { kind: 'unsent', txId: '' },
    { kind: 'sent', txId: 'b' },
  ]);
});

interface LateOpening {
  /** Since the payment left. */
  readonly afterMs: number;
  readonly isHeld?: boolean;
  readonly until?: number;
  readonly wasTold?: boolean;
}

const until = begin + 10 * minuteMs;

test.each<[string, LateOpening, leavesAgain: boolean, standing: string]>([
  ['never leaves an hour later', { afterMs: hourMs }, false, 'unsent'],
  ['nor when the clock was ahead', { afterMs: -2 * hourMs }, false, 'unsent'],
  ['leaves before that', { afterMs: hourMs - 2 * minuteMs }, true, 'sent'],
  ['is left alone when the network has it', { afterMs: dayMs, isHeld: true }, false, 'sent'],
  [
    'never leaves a day later for an order without an end, though somebody was told that it was sent',
    { afterMs: dayMs, wasTold: true },
    false,
    'unsent',
  ],
  [
    'never leaves an hour later for a bill that lasts longer',
    { afterMs: hourMs, until: begin + dayMs },
    false,
    'unsent',
  ],
  ['ends with its bill', { afterMs: 10 * minuteMs, until }, false, 'unsent'],
  ['ends with its bill in any case', { afterMs: dayMs, until, wasTold: true }, false, 'unsent'],
])('a payment that no block has %s', async (_, opening, leavesAgain, standing) => {
  const { afterMs, isHeld = false, until, wasTold } = opening;
  const chain = startChain({ isHeld: async () => isHeld });
  const payments = await chain.open();
  chain.trouble = wasTold ? null : lost;
  await payments.send({ ...payment('a'), ...wishFor('bill', { until }) }).catch(() => {});
  await payments.close();

  Object.assign(chain, { taken: [], trouble: null });
  chain.clock.setWall(begin + afterMs);
  const again = await chain.open();
  await again.follow();
  chain.clock.advance(minuteMs);
  await again.follow();
  expect([chain.taken.length > 0, again.whatBecameOf('bill')?.kind]).toEqual([leavesAgain, standing]);
  expect(rowsOf(again)).toMatchObject([{ purpose: standing === 'unsent' ? 'failed' : null }]);
});

test('an ordinary payment leaves again a day later when somebody was told that it was sent', async () => {
  const chain = startChain({ isHeld: async () => false });
  const payments = await chain.open();
  await payments.send(payment('a'));
  chain.clock.advance(dayMs);
  chain.taken = [];
  await payments.follow();
  expect(chain.taken).toHaveLength(1);
});

test('a clock that is set back makes no bill last longer', async () => {
  const chain = startChain({ isHeld: async () => false });
  const payments = await chain.open();
  chain.trouble = lost;
  await payments.send({ ...payment('a'), ...wishFor('bill', { until }) }).catch(() => {});
  chain.clock.setWall(begin - dayMs);
  Object.assign(chain, { taken: [], trouble: null });
  for (const pause of [10 * minuteMs, minuteMs]) {
    chain.clock.advance(pause);
    await payments.follow();
  }
  expect([chain.taken, payments.whatBecameOf('bill')?.kind]).toEqual([[], 'unsent']);
});

test('what has ended before it could leave stays here, also when the device slept while it was written down', async () => {
  const chain = startChain();
  const payments = await chain.open();
  chain.files.fail = () => {
    chain.clock.setWall(until);
    return null;
  };
  const late = { ...payment('a'), ...wishFor('bill', { until }) };
  await expect(payments.send(late)).rejects.toBeInstanceOf(OutdatedTransactionException);
  expect([chain.taken, payments.all]).toEqual([[], []]);
});

test('an app that ends before anybody has read what became of a payment says it again', async () => {
  const chain = startChain();
  const payments = await chain.open();
  chain.trouble = lost;
  await payments.send(payment('a')).catch(() => {});
  chain.trouble = null;
  chain.say('a', 'landed', 7);
  await expect(payments.admit(orderTo(payee))).rejects.toBeInstanceOf(ArrivedPaymentException);
  await payments.close();
  const again = await chain.open();
  await expect(again.admit(orderTo(payee))).rejects.toBeInstanceOf(ArrivedPaymentException);
  expect(await again.admit(orderTo(payee))).toBeNull();
  await again.close();
  expect(await (await chain.open()).admit(orderTo(payee))).toBeNull();
});

test('an app that ends before anybody can have read "Sent!" has told nobody', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const chain = startChain();
  const payments = await chain.open();
  await payments.send(payment('a'));
  await payments.follow();
  await payments.send(payment('b', orderTo(otherPayee))); // Its record takes the first one's along.
  expect(await payments.admit(orderTo(payee))).toBeNull();
  await payments.close();

  const again = await chain.open();
  await expect(again.admit(orderTo(payee))).rejects.toEqual(new ArrivedPaymentException('a'));
  expect(await again.admit(orderTo(payee))).toBeNull();
  await again.send(payment('c'));
  await vi.advanceTimersByTimeAsync(2_000);
  await again.close();
  expect(await (await chain.open()).admit(orderTo(payee))).toBeNull();
});

test('of two equal orders that were built at once, the second hears of the first before it leaves', async () => {
  const chain = startChain();
  const payments = await chain.open();
  await Promise.all([payments.admit(orderTo(payee)), payments.admit(orderTo(payee))]);
  chain.trouble = lost;
  const [one, other] = await Promise.allSettled([payments.send(payment('a')), payments.send(payment('b'))]);
  expect([one, other]).toMatchObject([
    { reason: { txId: 'a' } },
    { reason: new RepeatedPaymentException('a may still arrive') },
  ]);
  expect(chain.taken).toEqual(['bytes of a']);
});

test('what was told as sent and can not arrive any more shows as failed, and is in the balance again', async () => {
  const chain = startChain();
  const payments = await chain.open();
  await payments.send(payment('a'));
  expect([rowsOf(payments), totalOf(payments)]).toMatchObject([[{ txId: 'a', confirmations: 0 }], 3_990n]);
  chain.say('a', 'void');
  const readBalances = vi.fn(async () => {});
  await payments.follow(readBalances);
  expect(readBalances).toHaveBeenCalledOnce();
  expect(rowsOf(payments)).toMatchObject([{ txId: 'a', amount: 1_000n, purpose: 'failed' }]);
  expect(totalOf(payments)).toBe(5_000n);
  // For a week, also after the wallet was closed.
  await payments.close();
  const again = await chain.open();
  chain.clock.advance(7 * dayMs - 1);
  again.onListed(new Set());
  expect(rowsOf(again)).toHaveLength(1);
  chain.clock.advance(1);
  again.onListed(new Set());
  expect(rowsOf(again)).toEqual([]);
});

test('an unclear payment that can not arrive any more shows as failed, and can be ordered again', async () => {
  const chain = startChain();
  const payments = await chain.open();
  chain.trouble = lost;
  await payments.send(payment('a')).catch(() => {});
  chain.say('a', 'void');
  expect(await payments.admit(orderTo(payee))).toBeNull();
  expect(rowsOf(payments)).toMatchObject([{ txId: 'a', purpose: 'failed' }]);
});

test('a payment is in the balance exactly once, whenever its block and the balances are read', async () => {
  const chain = startChain();
  const payments = await chain.open();
  await payments.send(payment('a'));
  chain.readAt = 6;
  chain.say('a', 'landed', 7);
  await payments.follow();
  expect(totalOf(payments)).toBe(3_990n); // They are older than its block.
  chain.readAt = 7;
  expect(totalOf(payments)).toBe(5_000n);
});

test('after its block was undone, a payment waits again and goes out again, as the same bytes', async () => {
  const chain = startChain();
  const payments = await chain.open();
  await payments.send(payment('a'));
  chain.say('a', 'landed', 7);
  await payments.follow();
  payments.onListed(new Set(['a']));
  expect(rowsOf(payments)).toEqual([]);
  chain.say('a', 'open');
  await payments.follow();
  expect(rowsOf(payments)).toMatchObject([{ txId: 'a', confirmations: 0 }]);
  expect(totalOf(payments)).toBe(3_990n);
  expect(chain.taken).toEqual(['bytes of a', 'bytes of a']);
});

test('what failed in a block that is undone goes out again, unless the same was paid since', async () => {
  const chain = startChain({ finalDepth: 12 });
  const payments = await chain.open();
  const fail = async (txId: string, order: string, landedAt: number) => {
    await payments.send(payment(txId, order));
    chain.say(txId, 'failed', landedAt);
    chain.readAt = landedAt;
    await payments.follow();
    payments.onListed(new Set([txId]));
  };
  await fail('a', orderTo(payee), 7);
  await fail('b', orderTo(otherPayee), 8);
  await payments.send(payment('c', orderTo(otherPayee), begin - 1)); // The clock was set back.
  chain.taken = [];
  chain.say('a', 'open');
  chain.say('b', 'open');
  chain.readAt = 18;
  await payments.follow();
  expect(chain.taken).toEqual(['bytes of a']);
  await expect(payments.admit(orderTo(payee))).rejects.toEqual(new ArrivedPaymentException('a'));
  chain.say('b', 'landed', 18);
  await payments.follow();
  expect(payments.all).toMatchObject([{ fate: 'open' }, { fate: 'landed' }, { fate: 'open' }]);
});

test('a late answer undoes no newer one', async () => {
  const answers = [
    Promise.withResolvers<PaymentNews<StoredPayment>[]>(),
    Promise.withResolvers<PaymentNews<StoredPayment>[]>(),
  ];
  let asked = 0;
  const chain = startChain({
    newsOf: () => {
      asked += 1;
      return answers[asked - 1]?.promise ?? Promise.reject(new Error('asked too often'));
    },
  });
  const payments = await chain.open();
  await payments.send(payment('a'));
  const looks = [payments.follow(), payments.follow()];
  answers[1]?.resolve([{ fate: 'landed', landedAt: 7 }]);
  await looks[1];
  answers[0]?.resolve([{ fate: 'void' }]);
  await Promise.all(looks);
  expect(payments.all).toMatchObject([{ txId: 'a', fate: 'landed', landedAt: 7 }]);
});

test('what was paid at a higher fee, and again at a higher one, was paid once, also after a restart', async () => {
  const chain = startChain();
  const payments = await chain.open();
  await payments.send({ ...payment('a'), ...wishFor('swap 1') });
  await payments.send(payment('b'));
  await payments.giveUp(payment('a'), 'b');
  await payments.send(payment('c'));
  await payments.giveUp(payment('b'), 'c');
  expect(rowsOf(payments)).toMatchObject([{ txId: 'c', purpose: null }]);
  chain.say('c', 'final', 7);
  await payments.follow();
  payments.onListed(new Set(['c']));
  await payments.close();
  const again = await chain.open();
  again.onListed(new Set(['c']));
  expect(rowsOf(again)).toEqual([]);
  expect(again.whatBecameOf('swap 1')).toEqual({ kind: 'sent', txId: 'c' });
});

test('who orders again while the wallet just sends the first one again hears what comes of that', async () => {
  const [pushed, slowNews] = [
    Promise.withResolvers<boolean>(),
    Promise.withResolvers<readonly PaymentNews<StoredPayment>[]>(),
  ];
  const answers = [slowNews.promise];
  const payments = await startChain({
    newsOf: async () => answers.shift() ?? [{ fate: 'open' }],
    handOver: async (_, isAgain) => {
      if (!isAgain) {
        throw lost;
      }
      return pushed.promise;
    },
  }).open();
  await payments.send(payment('a')).catch(() => {});
  const again = payments.admit(orderTo(payee));
  const pass = payments.follow();
  await delay(0);
  slowNews.resolve([{ fate: 'open' }]);
  await delay(0);
  pushed.resolve(true);
  await expect(again).rejects.toEqual(new ArrivedPaymentException('a'));
  await pass;
});

test('an answer that comes after a payment was given up does not send it again', async () => {
  const answer = Promise.withResolvers<PaymentNews<StoredPayment>[]>();
  const chain = startChain({ newsOf: () => answer.promise });
  const payments = await chain.open();
  await payments.send(payment('a'));
  chain.clock.advance(minuteMs);
  const look = payments.follow();
  await payments.giveUp(payment('a'));
  answer.resolve([{ fate: 'open' }]);
  await look;
  expect(payments.all).toMatchObject([{ txId: 'a', fate: 'failed' }]);
  expect(chain.taken).toEqual(['bytes of a']);
});

test('nobody is believed so soon that a payment can not arrive, by whichever clock', async () => {
  const chain = startChain({ shortestLifeMsOf: () => 5 * minuteMs });
  const payments = await chain.open();
  await payments.send(payment('a', orderTo(payee), chain.clock.now()));
  chain.say('a', 'void');
  chain.clock.setWall(chain.clock.now() - dayMs); // The user sets it back.
  chain.clock.advance(5 * minuteMs - 1);
  await payments.follow();
  expect(payments.all).toMatchObject([{ fate: 'open' }]);
  chain.clock.advance(1);
  await payments.follow();
  expect(payments.all).toMatchObject([{ fate: 'failed' }]);
});

test.each<[string, boolean, PaymentFate]>([
  ['is given up', false, 'failed'],
  ['stays where the chain itself ends all', true, 'open'],
])('what all refuse for a day %s', async (_, endsAll, fate) => {
  const chain = startChain({ endsAll });
  const payments = await chain.open();
  await payments.send(payment('a'));
  chain.trouble = refused;
  chain.clock.advance(dayMs - 1);
  await payments.follow();
  expect(payments.all).toMatchObject([{ fate: 'open' }]);
  chain.clock.advance(minuteMs);
  await payments.follow();
  expect(payments.all).toMatchObject([{ fate }]);
});

test('a wallet that closes while its payment leaves knows of it when it opens again', async () => {
  const answer = Promise.withResolvers<boolean>();
  const chain = startChain({ handOver: () => answer.promise });
  const payments = await chain.open();
  const sending = payments.send(payment('a'));
  await vi.waitFor(async () => expect(await chain.files.exists(filePath)).toBe(true));
  await payments.close();
  answer.reject(refused);
  await expect(sending).rejects.toBeInstanceOf(BroadcastUncertainException);
  const again = await chain.open();
  await expect(again.admit(orderTo(payee))).rejects.toBeInstanceOf(RepeatedPaymentException);
});

test('a damaged record takes no other one with it', async () => {
  const chain = startChain();
  const payments = await chain.open();
  await payments.send(payment('a'));
  await payments.send(payment('b', orderTo(payee, 5_000n)));
  await payments.close();
  const text = await chain.files.readText(filePath);
  await chain.files.writeText(filePath, text.replace('"txId"', '"txIe"'));
  expect((await chain.open()).all).toMatchObject([{ txId: 'b' }]);
});

test.each<[PaymentFate, readonly object[]]>([
  ['landed', [{ fate: 'landed', isUnclear: false }]],
  ['void', []], // It is signed anew, so there is nothing to tell.
])('whoever waits for its end hears that it is %s', async (fate, left) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const chain = startChain();
  const payments = await chain.open();
  chain.trouble = lost;
  await payments.send(payment('a')).catch(() => {});
  const end = payments.untilSettled(payment('a'));
  await vi.advanceTimersByTimeAsync(1_000);
  chain.say('a', fate, fate === 'void' ? null : 7);
  await vi.advanceTimersByTimeAsync(1_000);
  expect(await end).toBe(fate);
  expect(payments.all).toMatchObject(left);
});
