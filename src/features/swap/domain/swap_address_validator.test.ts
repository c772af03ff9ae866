/*
 * Checks addresses against the network that they are meant for, with null where no coin's rules
 * apply.
 */
import { expect, test } from 'vitest';
import { SwapAddressValidator } from './swap_address_validator';

const bitcoin = 'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu';
const tron = 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t';

// The network decides before the ticker: the same USDT address passes on TRX and fails on ETH. One
// changed character fails too.
test.each([
  ['BTC', 'BTC', ` ${bitcoin} `, true],
  ['btc', 'btc', bitcoin.replace('cr8', 'cr9'), false],
  ['BTC', 'BTC', 'tb1qw508d6qejxtdg4y5r3zarvary0c5xw7kxpjzsx', false],
  ['USDT', 'TRX', tron, true],
  ['USDT', 'ETH', tron, false],
  ['USDT', 'BSC', '0xdac17f958d2ee523a2206206994597c13d831ec7', true],
  ['ZEC', 'ZEC', bitcoin, false],
  ['TDUSD', 'ZANO', `gwZ${'1'.repeat(54)}`, false],
  ['LTC', 'LTC', 'anything', null],
])('%s on %s at %s: %s', async (ticker, network, address, isValid) => {
  expect(await SwapAddressValidator.validate(ticker, address, network)).toBe(isValid);
});
