/*
 * Lays one wrong field at a time over the vector's header and expects the constructor to refuse it
 * with the message that names the rule. The last test builds a header that is consistent but too
 * new, which `checkReadable` refuses instead.
 */
import { expect, test } from 'vitest';
import vector from '../testing/generation.json';
import { GenerationHeader, type NewGenerationHeader } from './generation_header';

const section = { name: 'seeds', schemaVersion: 1, required: true };

test.each<[string, Partial<NewGenerationHeader>]>([
  ['duplicate section "seeds"', { sections: [section, section] }],
  ['section name required', { sections: [{ ...section, name: '' }] }],
  ['devicePseudonym required', { devicePseudonym: '' }],
  ['createdAtMs out of range', { createdAtMs: 9e15 }],
  ['minReaderVersion cannot exceed formatVersion', { minReaderVersion: 2 }],
  ['minWriterBuild cannot exceed writerBuild', { minWriterBuild: 3 }],
  ['a generation cannot be its own parent', { parentIds: [vector.header.generationId] }],
])('%s', (message, change) => {
  expect(() => new GenerationHeader({ ...vector.header, ...change })).toThrow(message);
});

test('one that needs a later reader says so', () => {
  // Both versions are raised, as the constructor would refuse a `minReaderVersion` of 2 with a
  // `formatVersion` of 1 before `checkReadable` is reached.
  const later = new GenerationHeader({ ...vector.header, formatVersion: 2, minReaderVersion: 2 });
  expect(() => later.checkReadable()).toThrow('generation requires reader v2, this app reads v1');
});
