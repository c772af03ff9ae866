/*
 * Measures how long it takes to parse 10,000 payment links of several coins and forms. Eight links
 * take turns, so each is parsed 1,250 times, and the results are dropped.
 */
import { parsePaymentRequest } from '#/core/payment_links/parse_payment_request';
import type { Bench } from './bench';

const solanaKey = 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v';
/**
 * The forms differ on purpose of coverage: upper case, percent signs, plus signs, an exponent in
 * the amount, a memo in Base64 and a web address. Repeated letters bring addresses to their
 * length, as in "4" and 94 letters for 95.
 */
const links = [
  `zano:action=send&address=Zx${'a'.repeat(95)}&asset_id=${'d6'.repeat(32)}&amount=12.5`,
  `monero:4${'A'.repeat(94)}?tx_amount=1.5`,
  'bitcoin:BC1QW508D6QEJXTDG4Y5R3ZARVARY0C5XW7KV8F3T4?amount=0.001&label=Coffee%20and%20cake',
  'ethereum:0xdAC17F958D2ee523a2206206994597C13D831ec7@1/transfer?address=0x0&uint256=2.5e6',
  `zcash:u1${'q'.repeat(139)}?amount=1.25&memo=VGhhbmsgeW91IGZvciB5b3VyIG9yZGVyIDEyMzQ1`,
  `solana:${solanaKey}?amount=1.5&spl-token=${solanaKey}&reference=${solanaKey}&memo=Order+17`,
  'bitcoincash:qpm2qsznhks23z7629mms6s4cwef74vcwvy22gdx6a?amount=0.5',
  `https://pay.example.com/pay?amount=5&asset=ZANO&to=Zx${'a'.repeat(95)}`,
];

export default [
  {
    name: 'Parsing 10,000 payment links',
    unit: 'ms',
    allowed: 200,
    run: async () => {
      const start = performance.now();
      for (let index = 0; index < 10_000; index += 1) {
        // The remainder is always a valid index, so the empty string is there for the type alone.
        parsePaymentRequest(links[index % links.length] ?? '');
      }
      return performance.now() - start;
    },
  },
] satisfies Bench[];
