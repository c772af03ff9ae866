import { randomBytes } from 'node:crypto';
import { ed25519 } from '@noble/curves/ed25519.js';
import { expect, test } from 'vitest';
import { keccak256 } from '#/core/crypto/keccak256';
import { OwnOutputs } from './own_outputs';

const { Point } = ed25519;
const order = 2n ** 252n + 27742317777372353535851937790883648493n;
const numberOf = (bytes: Uint8Array) => BigInt(`0x${Buffer.from(bytes).reverse().toString('hex')}`) % order;
const hashOf = (...parts: readonly Uint8Array[]) => keccak256(Buffer.concat(parts));
/** Of order 8: added to a key it changes nothing for its owner. */
const twist = Point.fromHex('26e8958fc2b227b045c3f489f2ef98f0d5dfac05d3c63339b13802886d53fc05');
/** The prime and one more: Monero takes that for no point, and not for the one with y = 1. */
const tooLarge = Buffer.from(`ee${'ff'.repeat(30)}7f`, 'hex');

test('finds each output of the wallet, whatever the key of its transaction is, and no other', () => {
  for (let round = 0; round < 8; round += 1) {
    const secret = numberOf(randomBytes(32));
    const viewKey = Buffer.from(secret.toString(16).padStart(64, '0'), 'hex').reverse();
    const mainKey = Point.BASE.multiply(numberOf(randomBytes(32))).toHex();
    const own = new OwnOutputs(viewKey);
    const spendKeys = own.spendKeys(mainKey, 0, 20);
    own.watch(spendKeys);
    const tests = Array.from({ length: 200 }, (_, block) => {
      const index = block % 16;
      const random = randomBytes(32);
      const isPoint = block % 5 > 0;
      const point = Point.BASE.multiply(numberOf(random)).add(block % 2 ? twist : Point.ZERO);
      const key = isPoint ? point.toBytes() : block % 2 ? noPoint() : tooLarge;
      const product = isPoint ? point.multiply(secret).multiply(8n) : Point.ZERO;
      const scalar = numberOf(hashOf(product.toBytes(), Uint8Array.of(index)));
      const tag = hashOf(Buffer.from('view_tag'), product.toBytes(), Uint8Array.of(index))[0] ?? 0;
      const owner = block % 3 ? Point.BASE.multiply(7n) : Point.fromHex(spendKeys[block % 20] ?? '');
      return {
        place: block,
        key,
        outputs: [
          { index, tag: block % 7 ? tag : null, key: owner.add(Point.BASE.multiply(scalar)).toBytes() },
        ],
      };
    });
    const { places: found, address } = own.find(tests);
    expect(address).toBe(19);
    const wanted = tests.map(({ place }) => place).filter((place) => place % 3 === 0 || place % 5 === 0);
    expect([...found].sort((a, b) => a - b)).toEqual(wanted);
  }
});

function noPoint(): Uint8Array {
  for (;;) {
    const key = randomBytes(32);
    try {
      Point.fromBytes(key);
    } catch {
      return key;
    }
  }
}
