/*
 * Checks tips, missing parents, ancestors and the next lamport on a small hand-made history, and
 * that a ring can't trap the walk through the ancestors.
 */
import { expect, test } from 'vitest';
import { GenerationDag } from './generation_dag';
import { testHeader } from './testing/test_header';

const dag = new GenerationDag([
  testHeader('a', { lamport: 4, parents: ['gone'] }),
  testHeader('c', { lamport: 7, parents: ['a', 'lost'] }),
  testHeader('b', { lamport: 7, parents: ['a'] }),
  testHeader('d', { lamport: 9 }),
]);

test('knows who succeeds whom', () => {
  // `d` leads with lamport 9; `b` and `c` tie at 7, and `b` comes first although `c` was given
  // before it. `a` has successors, so it is no tip.
  expect(dag.tips.map(({ generationId }) => generationId)).toEqual(['d', 'b', 'c']);
  expect([...dag.missingParents]).toEqual(['gone', 'lost']);
  expect(dag.ancestorsOf('c')).toEqual(new Set(['a', 'gone', 'lost']));
  expect(dag.ancestorsOf('unknown').size).toBe(0);
  // The highest lamport is 9, which gives 10; an empty history starts from 0 and gives 1.
  expect([dag.nextLamport, new GenerationDag([]).nextLamport]).toEqual([10, 1]);
});

test('rings, which only a damaged account has, come to an end', () => {
  const ring = new GenerationDag([testHeader('a', { parents: ['b'] }), testHeader('b', { parents: ['a'] })]);
  // In a ring a generation is its own ancestor; the walk ends because no id is followed twice.
  expect(ring.ancestorsOf('a')).toEqual(new Set(['a', 'b']));
});
