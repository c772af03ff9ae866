/*
 * Feeds texts to `WcPairingUri.parse` and expects one of three outcomes: valid with the topic,
 * invalid with a problem, or null. `wcash:qpm2` gives null because the colon must follow `wc`
 * directly.
 */
import { expect, test } from 'vitest';
import { WcPairingUri, WcPairingUriInvalid, WcPairingUriValid } from './wc_pairing_uri';

/**
 * The capital F is there on purpose: hex digits count in either case, and the topic must come back
 * as written, not in lower case.
 */
const topic = '7F6e504bfad60b485450578e05678ed3e8e8c4751d3c6160be17160d63ec90f9';
const symKey = '587d5484ce2a2a6ee3ba1962fdd7e8588e06200c46823bd18fbd67def96ad303';
const query = `relay-protocol=irn&symKey=${symKey}`;
const valid = new WcPairingUriValid({ uri: new WcPairingUri({ topic }) });
const outdated = new WcPairingUriInvalid({ problem: 'outdatedVersion' });
const malformed = new WcPairingUriInvalid({ problem: 'malformed' });

test.each([
  [`wc:${topic}@2?${query}`, valid],
  [` WC://${topic}@2?${query}&expiryTimestamp=1\n`, valid],
  [`wc:${topic}@1?bridge=https%3A%2F%2Fbridge.example&key=${symKey}`, outdated],
  ['wc:8a5e5bdc@1', outdated],
  [`wc:@1?${query}`, malformed],
  [`wc:${topic}@3?${query}`, malformed],
  [`wc:${topic.slice(1)}@2?${query}`, malformed],
  [`wc:${topic}@2?relay-protocol=&symKey=${symKey}`, malformed],
  [`wc:${topic}@2?relay-protocol=irn&symKey=${symKey}0`, malformed],
  ['wc:', malformed],
  ['wcash:qpm2', null],
  ['', null],
])('%s', (text, expected) => {
  expect(WcPairingUri.parse(text)).toEqual(expected);
});
