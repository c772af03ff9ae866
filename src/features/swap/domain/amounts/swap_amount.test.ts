/*
 * Checks how service amounts become atomic units and when two amounts count as agreed, mostly with
 * cases from a shared JSON file.
 */
import { expect, test } from 'vitest';
import { parseJson } from '#/core/utils/parse_json';
import vectors from '../../testing/swap_amounts.json';
import { UnreadableAnswerException } from '../unreadable_answer_exception';
import { isAgreedSwapAmount } from './is_agreed_swap_amount';
import { swapAmountToAtomic, swapAmountToAtomicOrNull } from './swap_amount';

test.each(vectors.read)('$value with $decimals places', ({ decimals, error, gives, value }) => {
  // Parsed first, so that a case can hold a quoted text or a bare number, which are read
  // differently.
  const parsed = parseJson(value);
  const read = () => swapAmountToAtomic(parsed, decimals, 'amount');
  if (error === undefined) {
    expect(read()).toBe(BigInt(gives));
  } else {
    // The mark in the expected message stands for the type of the parsed value.
    expect(read).toThrow(new UnreadableAnswerException(error.replace('…', typeof parsed)));
  }
});

// JavaScript writes numbers from 1e21 up with an exponent, which swapAmountToAtomic would refuse
// if amountText didn't spell them out.
test.each([
  ['1e21', 0, 10n ** 21n],
  ['1.5e30', 2, 15n * 10n ** 31n],
  ['12345678901234567890', 1, 123456789012345678900n],
])('the number %s stays whole', (value, decimals, atomic) => {
  expect(swapAmountToAtomic(parseJson(value), decimals, 'amount') - atomic).toBeLessThan(10n ** 17n);
});

test('an amount that isn’t there', () => {
  expect([swapAmountToAtomicOrNull(null, 8, 'min'), swapAmountToAtomicOrNull(undefined, 8, 'min')]).toEqual([
    null,
    null,
  ]);
});

test.each(vectors.agreed)('$offered for $asked', ({ agree, asked, decimals, offered }) => {
  expect(isAgreedSwapAmount({ asked: BigInt(asked), decimals, offered: BigInt(offered) })).toBe(agree);
});
