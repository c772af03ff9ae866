// @vitest-environment happy-dom
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { AmountText } from './amount_text';
import { TransferStatusChip } from './transfer_status_chip';

// Takes the rendered trees out of the document, so that no case leaves its own to the next.
afterEach(cleanup);

// The rows stand at the borders: -1 reads like 0, 10 of 10 is already enough, and with 0 required
// the count alone picks between the last two texts.
test.each([
  { confirmations: -1, required: 10, text: 'Pending' },
  { confirmations: 0, required: 10, text: 'Pending' },
  { confirmations: 3, required: 10, text: '3/10 confirmations' },
  { confirmations: 10, required: 10, text: 'Confirmed' },
  { confirmations: 0, required: 0, text: 'Complete' },
  { confirmations: 2, required: 0, text: 'Confirmed' },
])('$confirmations of $required confirmations read "$text"', ({ text, ...transfer }) => {
  // `transfer` is what remains of the row without `text`: exactly the chip's two props.
  expect(render(<TransferStatusChip {...transfer} />).container.textContent).toBe(text);
});

test('an amount is grouped, and its sign follows the prefix', () => {
  const show = (amount: bigint) =>
    render(<AmountText amount={amount} asset={{ decimals: 2 }} prefix="≈ " suffix=" EUR" />).container
      .textContent;
  // With 2 decimals, 100,000,000 units are 1,000,000 and -150 are -1.5: zeros at the end are
  // dropped.
  expect([show(100_000_000n), show(-150n)]).toEqual(['≈ 1,000,000 EUR', '≈ -1.5 EUR']);
});
