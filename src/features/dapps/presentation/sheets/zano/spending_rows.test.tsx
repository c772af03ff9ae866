// @vitest-environment happy-dom
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { SpendingRows } from './spending_rows';

afterEach(cleanup);

test.each([
  ['@exchange1deposits', '@exchange1deposits'],
  [`Zx${'a'.repeat(90)}123456`, 'Zxaaaaaa…123456'],
])('a payment to %s goes to %s: nobody can register an alias that looks the same', (address, shown) => {
  const amount = { amount: '5', ticker: 'ZANO', unverifiedId: null };
  const destinations = [{ address, amount, isGateway: false }];
  const { container } = render(
    <SpendingRows spending={{ kind: 'transfer', destinations, total: null, fee: amount, comment: null }} />,
  );
  expect(container.querySelector('dd')?.textContent).toBe(shown);
});
