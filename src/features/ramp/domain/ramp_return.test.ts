/*
 * Checks how the address that MoonPay's page went to is read, and how it is recognised as the
 * return address.
 */
import { expect, test } from 'vitest';
import { RampReturn } from './ramp_return';

test('reads what the page said', () => {
  const address = new URL(
    'https://wallet.example/done?transactionId=%20mp%201&baseCurrencyCode=ETH&baseCurrencyAmount=&depositWalletAddressTag=null',
  );
  expect(RampReturn.fromUri(address)).toEqual(
    new RampReturn({
      transactionId: 'mp 1',
      transactionStatus: null,
      baseCurrencyCode: 'eth',
      baseCurrencyAmount: null,
      depositWalletAddress: null,
      depositWalletAddressTag: null,
    }),
  );
});

// Repeats of one value collapse, so 1 and 1 stay '1'; a and b are joined to 'a b', which matches
// neither address.
test('what is said in two ways is neither of them', () => {
  const address = new URL(
    'https://wallet.example/?depositWalletAddress=a&baseCurrencyAmount=1&depositWalletAddress=b&baseCurrencyAmount=1',
  );
  const { baseCurrencyAmount, depositWalletAddress } = RampReturn.fromUri(address);
  expect([baseCurrencyAmount, depositWalletAddress]).toEqual(['1', 'a b']);
});

// URL lowercases the host and drops port 443, and one closing slash, the query and the hash don't
// count. In the last row, the host is what follows the @.
test.each([
  ['https://WALLET.example:443/done/?a=1#b', true],
  ['https://wallet.example/done', true],
  ['http://wallet.example/done', false],
  ['https://wallet.example:444/done', false],
  ['https://wallet.example/done/more', false],
  ['https://wallet.example/Done', false],
  ['https://wallet.example@evil.example/done', false],
])('%s is the way back: %s', (address, isReturn) => {
  expect(RampReturn.isReturn(new URL(address), new URL('https://wallet.example/done'))).toBe(isReturn);
});
