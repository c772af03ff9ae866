/*
 * Checks that a sign-in message gives its values when it is in order, and that one with a flaw
 * gives none but still counts as structured, unlike plain words.
 */
import { expect, test } from 'vitest';
import { signInMessage } from '../testing/sign_in_message';
import { parseSecureMessage } from './parse_secure_message';

/**
 * A fixed time, so the results don't depend on the day of the run.
 */
const now = Date.parse('2030-01-01T00:00:00Z');

test('a message in order tells who asks, and for whom', () => {
  expect(parseSecureMessage(signInMessage(), now)).toEqual({
    isStructured: true,
    values: { domain: 'shop.example', address: 'zano-address', uri: 'https://shop.example/login' },
  });
});

// With '\r\n' a '\r' stays at the end of the first line, which then no longer ends in the expected
// words.
test.each([
  ['a short nonce', signInMessage({ nonce: '1234567' }), true],
  ['another chain', signInMessage({ chain: 'ethereum:1' }), true],
  ['the time is over', signInMessage({ expiry: '2029-12-31T23:59:59Z' }), true],
  ['a time that is none', signInMessage({ expiry: 'in 9999 years' }), true],
  ['no domain', signInMessage({ domain: '' }), true],
  ['other line ends', signInMessage().replaceAll('\n', '\r\n'), true],
  ['plain words', 'I was here.', false],
])('%s', (_, message, isStructured) => {
  expect(parseSecureMessage(message, now)).toEqual({ isStructured, values: null });
});
