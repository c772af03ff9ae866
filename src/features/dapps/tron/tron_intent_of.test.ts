/*
 * Checks how a `transferFrom` call is told, depending on whose tokens it moves and whether TRX
 * goes along.
 */
import { hexToBytes } from '@noble/hashes/utils.js';
import { expect, test } from 'vitest';
import { tronIntentOf } from './tron_intent_of';

const wallet = 'c8599111f29c1e1e061265b4af93ea1f274ad78a';
const stranger = 'd1220a0cf47c7b9be7a2e6ba89f429762e7b9adb';
/**
 * Call arguments take 32 bytes each, so shorter values are padded with zeros on the left.
 */
const word = (digits: string) => digits.padStart(64, '0');

// Only the wallet's own tokens without TRX make a plain transfer; one unit of TRX turns it into an
// odd call.
test.each([
  ['own', wallet, 0n, { kind: 'tokenTransfer', amount: 5n, to: 'TV311EvMxfXQzVbJFNbBvtyH1XjKp6qswU' }],
  ['own', wallet, 1n, { kind: 'contractCall', ofToken: { kind: 'tokenTransfer', isOdd: true } }],
  ['a stranger’s', stranger, 0n, { kind: 'contractCall', selector: '0x23b872dd' }],
])('a "transferFrom" of %s tokens is told as what it is', (_, source, callValue, intent) => {
  const body = {
    type: 'TriggerSmartContract',
    owner: hexToBytes(`41${wallet}`),
    contract: hexToBytes(`41${'7'.repeat(40)}`),
    callValue,
    data: hexToBytes(`23b872dd${word(source)}${word(stranger)}${word('5')}`),
    callTokenValue: 0n,
    tokenId: 0n,
  } as const;
  expect(tronIntentOf(body, [])).toMatchObject(intent);
});
