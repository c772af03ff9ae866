/*
 * Checks which generations RetentionPolicy.decide lets go, and when it refuses to delete at all.
 * Histories are written as short lines of text, which decide turns into indexed generations and a
 * dag. The answer comes back as one string, either the reason for refusing or the ids to delete,
 * so a table can hold a case per entry.
 */
import { expect, test } from 'vitest';
import { GenerationDag } from './generation_dag';
import type { GenerationVerdict } from './generation_verdict';
import { IndexedGeneration } from './indexed_generation';
import { RetentionPolicy } from './retention_policy';
import { testHeader } from './testing/test_header';

const day = 24 * 60 * 60 * 1000;
const nowMs = 1000 * day;

/**
 * "c < b, 29, corrupt" is the generation "c" after "b", 29 days old. Each is newer than the one before it. Without more
 * words it is 40 days old and verified.
 */
function decide(lines: readonly string[], publishedId = 'e') {
  // For "b < a, 29.99" this gives id b, parent a, an age of 29.99 days and the verdict "verified".
  // The place in the list sets the lamport, so the order of the lines matters.
  const entries = lines.map((line, i) => {
    const [history = '', age = '40', verdict = 'verified'] = line.split(', ');
    const [id = '', parent] = history.split(' < ');
    const createdAtMs = nowMs - Number(age) * day;
    return new IndexedGeneration({
      generationId: id,
      digest: id,
      verdict: verdict as GenerationVerdict,
      header: testHeader(id, { lamport: i + 1, parents: parent ? [parent] : [], createdAtMs }),
    });
  });
  const dag = new GenerationDag(entries.flatMap(({ header }) => header ?? []));
  // No account lists them in their order.
  const byId = new Map(entries.toReversed().map((entry) => [entry.generationId, entry]));
  const decision = RetentionPolicy.decide({ dag, entries: byId, nowMs, publishedId });
  // An empty string means that the policy went through and found nothing to delete, which is not
  // the same as a refusal.
  return decision.reason ?? [...decision.delete].join(' ');
}

/**
 * Four are 40 days old and e is new. The newest three, c, d and e, stay whatever their age, so a
 * and b are what can go.
 */
const chain = ['a', 'b < a', 'c < b', 'd < c', 'e < d, 0'];

test.each([
  { what: 'the first one', lines: ['e, 0'], deletes: '' },
  { what: 'a long history', lines: chain, deletes: 'a b' },
  { what: 'exactly 30 days', lines: ['a, 30', 'b < a, 29.99', ...chain.slice(2)], deletes: 'a' },
  {
    what: 'what may be readable one day',
    lines: ['a, 40, missingKeyset', 'b < a, 40, blocked', 'c < b, 40, decoded', 'd < c', 'e < d, 0'],
    deletes: '',
  },
  {
    what: 'what succeeds such a one',
    lines: ['a', 'b < a, 40, blocked', 'c < b', 'd < c', 'f < d', 'g < f', 'e < g, 0'],
    deletes: 'a',
  },
  { what: 'damaged ones', lines: ['x, 40, corrupt', 'y, 5, corrupt', ...chain], deletes: 'x a b' },
  { what: 'damaged ones among few', lines: ['x, 40, corrupt', 'd', 'e < d, 0'], deletes: '' },
  { what: 'a fork', lines: ['x', ...chain], deletes: 'fork: 2 readable tips' },
  {
    what: 'a newer one',
    lines: [...chain, 'f < e, 0'],
    deletes: 'the tip is not the generation just verified',
  },
  {
    what: 'a later format',
    lines: ['x, 40, unsupported', ...chain],
    deletes: 'a newer-format generation exists',
  },
  { what: 'an unsure tip', lines: ['a', 'e < a, 0, decoded'], deletes: 'tip not verified' },
])('$what: $deletes', ({ deletes, lines }) => {
  // In "what succeeds such a one" c and d are old and not among the newest three, yet they stay
  // because they come after the blocked b. Only a, before it, goes. With "damaged ones among few"
  // just two verified ones are left, and even the old x stays.
  expect(decide(lines)).toBe(deletes);
});

test('a time of the server counts more than that of a device, and without any it stays', () => {
  const old = (id: string, parents: readonly string[], serverModifiedAtMs: number | null) =>
    new IndexedGeneration({
      generationId: id,
      digest: id,
      verdict: 'verified',
      header: testHeader(id, { lamport: id.charCodeAt(0), parents, createdAtMs: 0 }),
      serverModifiedAtMs,
    });
  // By its header each of the five is 1000 days old. The server puts a at nowMs, so a counts as
  // new and stays. The corrupt one has neither header nor server time, so its age can't be told.
  const entries = [
    old('a', [], nowMs),
    old('b', ['a'], 0),
    old('c', ['b'], 0),
    old('d', ['c'], 0),
    old('e', ['d'], 0),
    new IndexedGeneration({ generationId: 'rubbish', digest: '', verdict: 'corrupt' }),
  ];
  const decision = RetentionPolicy.decide({
    dag: new GenerationDag(entries.flatMap(({ header }) => header ?? [])),
    entries: new Map(entries.map((entry) => [entry.generationId, entry])),
    nowMs,
    publishedId: 'e',
  });
  // c, d and e are the newest three, which leaves b as the only one that is old by the server's
  // time and free to go.
  expect([...decision.delete]).toEqual(['b']);
});
