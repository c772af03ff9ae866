import { expect, test } from 'vitest';
import { FormatException } from '#/toolkit/format_exception';
import { doubleHash } from '../../crypto/double_hash';
import { UtxoState } from './utxo_state';
import { utxoStateFromJson, utxoStateToJson } from './utxo_state_json';

const script = (index: number) => ({
  chain: 'receive' as const,
  index,
  address: `address ${index}`,
  script: `script ${index}`,
  scriptHash: `hash ${index}`,
});

const [first, second] = [doubleHash('00'), doubleHash('01')];

function storedState() {
  const state = new UtxoState('tag', { receive: [script(0), script(1), script(2)] });
  state.statuses.set('hash 0', 'a status').set('hash 1', null);
  state.histories.set('hash 0', [
    { txid: second, height: 7 },
    { txid: first, height: -1 },
  ]);
  state.transactions.set(first, '00').set(second, '01');
  state.blockTimes.set(7, 1_000);
  state.firstSeen.set(first, 2_000);
  state.pendingSends.set('c', {
    txId: 'c',
    raw: '02',
    sentAt: 3_000_000,
    until: 5_000_000,
    order: 'all',
    isUnclear: true,
    fate: 'open',
    landedAt: null,
    missedAt: 4_000_000,
  });
  state.tipHeight = 9;
  return state;
}

const read = (changes: object = {}) =>
  utxoStateFromJson(
    { ...JSON.parse(JSON.stringify(utxoStateToJson(storedState()))), ...changes },
    'Bitcoin Cash',
  );

test('a state is read as it was written: no history is not the same as never asked', () => {
  expect(read()).toEqual(storedState());
  expect(read().statuses.has('hash 2')).toBe(false);
  expect(read({ pending: undefined }).pendingSends).toEqual(new Map());
});

test('payments under way of earlier versions are read: nobody was left in doubt about them', () => {
  const { pendingSends } = read({ pending: { c: { raw: '02', sent: 3_000 } } });
  expect(pendingSends.get('c')).toEqual({
    txId: 'c',
    raw: '02',
    sentAt: 3_000_000,
    order: '',
    isUnclear: false,
    fate: 'open',
    landedAt: null,
    missedAt: null,
  });
});

test.each([
  [{ v: 2 }, 'unsupported Bitcoin Cash state version'],
  [{ tip: undefined }, '"tip" is not an integer'],
  [{ receive: [{ i: 1, a: '', s: '', h: '' }] }, 'the receive scripts have a gap at 0'],
  [{ statuses: [] }, 'not a JSON object'],
  [{ histories: { h: [{ tx: 'a' }] } }, '"height" is not an integer'],
  [{ blockTimes: { x: 1 } }, '"height" is not an integer'],
])('a state with %j is refused', (changes, message) => {
  expect(() => read(changes)).toThrow(new FormatException(message));
});

test.each([
  ['a transaction', { transactions: { [first]: '01', [second]: '01' } }],
  ['a history', { histories: { 'hash 0': [{ tx: second.replace(/^./, 'x'), height: 7 }] } }],
])('%s with a flipped bit is read anew, and no payment is forgotten', (_case, changes) => {
  const state = read(changes);
  expect(state.transactions.get(first)).not.toBe('01');
  expect([...state.statuses.keys()]).toEqual(['hash 1']);
  expect(state.pendingSends).toEqual(storedState().pendingSends);
});
