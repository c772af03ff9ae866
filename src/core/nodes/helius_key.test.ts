/*
 * Checks that the key is added to the provider's own addresses alone and is taken out of text
 * meant for logs.
 */
import { expect, test } from 'vitest';
import { stripApiKey, withHeliusKey } from './helius_key';

test.each([
  ['https://mainnet.helius-rpc.com:443', 'https://mainnet.helius-rpc.com/?api-key=secret'],
  ['https://HELIUS-rpc.com/v0?limit=1&api-key=old', 'https://helius-rpc.com/v0?limit=1&api-key=secret'],
  ['https://helius-rpc.com.elsewhere.test/', 'https://helius-rpc.com.elsewhere.test/'],
  ['https://nothelius-rpc.com/', 'https://nothelius-rpc.com/'],
  ['no address', 'no address'],
])('the key goes to its provider only: %s', (url, expected) => {
  // Going through `URL` also drops the default port and lowercases the host, and an old key is
  // replaced, not doubled. Lookalike hosts come back unchanged.
  expect(withHeliusKey(url, 'secret')).toBe(expected);
  expect(withHeliusKey(url, '')).toBe(url);
});

test('keys stay out of messages', () => {
  expect(stripApiKey('GET /?API_KEY=other&x=1 "apikey=third" for secret', 'secret')).toBe(
    'GET /?API_KEY=<key>&x=1 "apikey=<key>" for <key>',
  );
});
