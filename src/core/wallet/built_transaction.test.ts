import { expect, test, vi } from 'vitest';
import { BroadcastUncertainException, TransactionException } from '../error/transaction_errors';
import { BuiltTransaction } from './built_transaction';

const lost = new BroadcastUncertainException('no answer');
const refused = new TransactionException('inputs spent already');

class Payment extends BuiltTransaction {
  readonly id = 'payment';
  readonly amount = 5n;
  readonly fee = 1n;
  readonly send = vi.fn(async () => 'tx');
  override readonly release = vi.fn(async () => {});
}

test('two taps pay once, and so does a third after the end', async () => {
  const payment = new Payment();
  const answer = Promise.withResolvers<string>();
  payment.send.mockReturnValueOnce(answer.promise);
  const taps = [payment.commit(), payment.commit()];
  answer.resolve('tx');
  expect(await Promise.all([...taps, payment.commit()])).toEqual(['tx', 'tx', 'tx']);
  expect(payment.send).toHaveBeenCalledTimes(1);
});

test('after a refusal it can be sent again', async () => {
  const payment = new Payment();
  payment.send.mockRejectedValueOnce(refused);
  await expect(payment.commit()).rejects.toBe(refused);
  expect(await payment.commit()).toBe('tx');
});

test('what may have left is not sent again', async () => {
  const payment = new Payment();
  payment.send.mockRejectedValueOnce(lost);
  await expect(payment.commit()).rejects.toBe(lost);
  await expect(payment.commit()).rejects.toBe(lost);
  expect(payment.send).toHaveBeenCalledTimes(1);
});

test.each([
  ['it was never sent', null, 1],
  ['it was refused', refused, 1],
  ['it may have left', lost, 0],
])('leaving its review frees what is kept back for it, if %s', async (_case, error, times) => {
  const payment = new Payment();
  if (error) {
    payment.send.mockRejectedValueOnce(error);
    payment.commit().catch(() => {});
  }
  await payment.discard();
  expect(payment.release).toHaveBeenCalledTimes(times);
});

test('what was given up is not sent, and its coins are freed once', async () => {
  const payment = new Payment();
  await payment.discard();
  await expect(payment.commit()).rejects.toThrow('given up');
  await payment.discard();
  expect(payment.send).not.toHaveBeenCalled();
  expect(payment.release).toHaveBeenCalledTimes(1);
});

test('what was sent keeps its coins, also when its page is left on the way', async () => {
  const payment = new Payment();
  void payment.commit();
  await payment.discard();
  expect(payment.release).not.toHaveBeenCalled();
});
