/*
 * Holds `utf8Bytes` against `TextEncoder.encode`, lone surrogate included, and checks that its
 * buffer has no spare bytes.
 */
import { expect, test } from 'vitest';
import { utf8Bytes } from './utf8_bytes';

test.each(['', 'plain', 'é', 'plain é', '～😀', 'half \ud83d', 'ends in é'])('%j', (text) => {
  const bytes = utf8Bytes(text);
  expect(bytes).toEqual(new TextEncoder().encode(text));
  expect(bytes.buffer.byteLength).toBe(bytes.length);
});
