/*
 * Runs `readWcLink` over bare codes, app links and foreign texts, and expects a pair, a wake, a
 * problem or null. One code appears plain, encoded once, twice and three times: up to two rounds
 * are undone, the third makes it malformed.
 */
import { expect, test } from 'vitest';
import { readWcLink, WcLinkPair, WcLinkUnusable, WcLinkWake } from './wc_link';
import { WcPairingUri } from './wc_pairing_uri';

/**
 * Two characters 32 times give the 64 hex digits that a topic needs, and the key below can reuse
 * them.
 */
const topic = 'a1'.repeat(32);
const code = `wc:${topic}@2?relay-protocol=irn&symKey=${topic}`;
const once = encodeURIComponent(code);
const twice = encodeURIComponent(once);
const pair = new WcLinkPair({ uri: new WcPairingUri({ topic }) });
const wake = new WcLinkWake();
const malformed = new WcLinkUnusable({ problem: 'malformed' });
const outdated = new WcLinkUnusable({ problem: 'outdatedVersion' });

test.each([
  [` ${code} `, pair],
  [`WC:${topic}@1`, outdated],
  [`wc:${topic}@2`, wake],
  [`wc:${topic}@2?symKey=5`, malformed],
  ['rivevirovuvor://wc', wake],
  ['rivevirovuvor://wc?from=shop', wake],
  [`rivevirovuvor://wc?uri=${code}`, pair],
  [`RivevirOvuvor://wc?from=shop&uri=${once}`, pair],
  [`rivevirovuvor://wc?uri=${twice}`, pair],
  [`rivevirovuvor://wc?uri=${encodeURIComponent(twice)}`, malformed],
  ['rivevirovuvor://wc?uri=%', malformed],
  ['rivevirovuvor://wc?uri=https://shop.test', malformed],
  ['https://shop.test', null],
  [':wc', null],
  ['wc', null],
])('%s', (link, wanted) => {
  expect(readWcLink(link)).toEqual(wanted);
});
