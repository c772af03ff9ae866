/*
 * Pins the words that failures, refusals and durations turn into. Failures and durations are
 * compared as whole sentences, while a refusal has its exact title checked and just a part of its
 * body, so the rest of a body can be reworded freely.
 */
import { expect, test } from 'vitest';
import { type Failure, NetworkFailure, ServerFailure } from '#/core/error/failures';
import { PrivatePayQuoteFailure } from '../domain/private_pay_quote';
import { refused } from '../domain/private_pay_resolution';
import { privatePayEtaText, privatePayFailureText, privatePayRefusalText } from './private_pay_texts';

// The bounds are in tdUSD's smallest units, 10,000 to one tdUSD, so 50,000 reads as 5. A code in
// brackets at the end is dropped unless nothing else would be left, as with '(DISABLED)'.
test.each<[Failure, string]>([
  [new PrivatePayQuoteFailure('', 'belowMinimum', 50_000n), 'The smallest payment costs about 5 tdUSD.'],
  [
    new PrivatePayQuoteFailure('', 'aboveMaximum', 10n ** 9n),
    'The largest payment costs about 100,000 tdUSD.',
  ],
  [new PrivatePayQuoteFailure('', 'belowMinimum', null, 'Too small (MIN_DEPOSIT)'), 'Too small'],
  [new PrivatePayQuoteFailure(''), "This can't be paid right now. Try again in a few minutes."],
  [new ServerFailure('Closed for today (DISABLED)', 400), 'Closed for today'],
  [new ServerFailure('(DISABLED)', 400), '(DISABLED)'],
  [new ServerFailure('<html>', 502), 'The server returned an error. Please try again in a moment.'],
  [new NetworkFailure(''), 'No connection. Check your internet and try again.'],
])('%#: $1', (failure, text) => {
  expect(privatePayFailureText(failure)).toBe(text);
});

test('a stranger’s endless text leaves room for the rest', () => {
  // The message has 100,000 characters, is cut to 300 and gets an ellipsis, so 301 remain.
  expect(privatePayFailureText(new ServerFailure('A_'.repeat(50_000), 400)).length).toBeLessThan(400);
});

test.each([
  [
    refused('wrongNetwork', { token: 'USDC' }),
    'This checkout is on another network',
    'Switch it to USDC on Ethereum',
  ],
  [
    refused('wrongNetwork', { network: 'Base' }),
    'This checkout wants a payment on Base',
    'Switch it to Ethereum',
  ],
  [refused('unsupportedToken', { token: 'PYUSD' }), "PYUSD can't be paid", 'Pick USDC'],
  [refused('unsupportedNetwork', { network: 'Solana' }), "Solana can't be paid", 'Private Pay pays on'],
  [refused('invalidAddress', { network: 'TRON' }), "That isn't a valid TRON address", 'Check it against'],
])('%o', (refusal, title, body) => {
  expect(privatePayRefusalText(refusal)).toEqual({ title, body: expect.stringContaining(body) });
});

// Both sides of each turn: 89 stays in minutes, 90 is 1.5 hours and rounds up to 2, 149 rounds
// down to 2, and 150 is 2.5 and rounds up to 3.
test.each([
  [null, null],
  [0, null],
  [89, 'about 89 min'],
  [90, 'about 2 hours'],
  [149, 'about 2 hours'],
  [150, 'about 3 hours'],
])('%s minutes: %s', (minutes, text) => {
  expect(privatePayEtaText(minutes)).toBe(text);
});
