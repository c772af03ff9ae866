import { ed25519 } from '@noble/curves/ed25519.js';
import { expect, test } from 'vitest';
import { factorOf, PointVectors } from './point_vectors';

const { Point } = ed25519;

/** What the bytes stand for, in whichever way they are written. */
function pointOf(bytes: Uint8Array) {
  try {
    return Point.fromBytes(bytes, true);
  } catch {
    return null;
  }
}

test('computes with many points as with one, whatever their bytes are', () => {
  // Half of them are no points, and some are of a small order or not in their usual form.
  const fills = Array.from({ length: 256 }, (_, fill) => [fill, 255 - fill, fill]);
  const keys = [0, 1, 127, 128, 255].flatMap((last) =>
    fills.map(([first = 0, second = 0, rest = 0], index) =>
      Uint8Array.of(first, ...Array(30).fill(index % 3 ? second : rest), last),
    ),
  );
  const points = keys.map(pointOf);
  const vectors = new PointVectors();
  const factor = Point.Fn.ORDER - 1n;
  const products = points.map((point) => (point ?? Point.ZERO).multiply(factor).toHex());
  const hex = (bytes: Uint8Array | null) => bytes && Buffer.from(bytes).toString('hex');
  expect(vectors.multiply(keys, factorOf(factor)).map(hex)).toEqual(products);
  const base = Point.BASE.multiply(2n ** 248n);
  const one = new Uint8Array(32).fill(1, 31);
  const differences = points.map((point) => point?.subtract(base).toHex() ?? null);
  expect(vectors.subtractMultiplesOfBase(keys, Array(keys.length).fill(one)).map(hex)).toEqual(differences);
});
