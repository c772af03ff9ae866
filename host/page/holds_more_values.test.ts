import { expect, it } from 'vitest';
import { WireCodec } from '#/platform/wire/wire_codec';
import { holdsMoreValues } from './holds_more_values';

it('counts what a message holds, whatever kinds of values there are', () => {
  const numbers = [0, -1, -100, 200, 40_000, 3e9, -40_000, 1.5, 2n ** 40n, 2n ** 80n, null, true];
  const texts = ['', 'short', 'x'.repeat(40), 'x'.repeat(300), 'x'.repeat(70_000)];
  const bytes = [10, 300, 70_000].map((length) => new Uint8Array(length).fill(0x80));
  const values = [
    ...numbers,
    ...texts,
    ...bytes,
    [],
    new Map(),
    new Array(20).fill(0),
    new Array(70_000).fill(0),
  ];
  const message = new WireCodec().encode(values);
  const count = 1 + values.length + 20 + 70_000;
  expect(holdsMoreValues(message, count - 1)).toBe(true);
  expect(holdsMoreValues(message, count)).toBe(false);
});
