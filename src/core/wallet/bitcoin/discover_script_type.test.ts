/*
 * Tests the choice of script type with made-up probes: which type wins, that a failed probe gets a
 * second try, and that a missing answer fails the whole search. The clock is faked, so the limit
 * of 240 s passes at once.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { RestoreDiscoveryException } from '../../error/restore_discovery';
import type { AccountProbe } from '../utxo/account_opener';
import { UtxoState } from '../utxo/utxo_state';
import type { BitcoinScriptType } from './bitcoin_script_type';
import { discoverScriptType } from './discover_script_type';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

type Finds = Partial<Record<BitcoinScriptType, readonly [balance: bigint, transactions: number]>>;

/**
 * A type without finds has neither money nor history. The account key is the type's own name, so a
 * test can see whose probe came back.
 */
function probeOf(type: BitcoinScriptType, finds: Finds): AccountProbe {
  const [balance, transactions] = finds[type] ?? [0n, 0];
  const state = new UtxoState(type);
  state.histories.set(
    type,
    Array.from({ length: transactions }, (_, index) => ({ txid: `${index}`, height: 1 })),
  );
  return { accountKey: type, state, balance };
}

// Money decides first, even one satoshi against nine transactions. Then the number of transactions
// counts, and on a tie the order bip84, bip49, bip44.
test.each<readonly [string, BitcoinScriptType, Finds]>([
  ['nothing', 'bip84', {}],
  ['the same everywhere', 'bip84', { bip84: [5n, 1], bip49: [5n, 1], bip44: [5n, 1] }],
  ['a history without money', 'bip49', { bip49: [0n, 3], bip44: [0n, 3] }],
  ['a single satoshi', 'bip44', { bip49: [0n, 9], bip44: [1n, 1] }],
])('%s leads to %s', async (_, path, finds) => {
  const found = await discoverScriptType(async (type) => probeOf(type, finds));
  expect(found).toMatchObject({ path, probe: { accountKey: path } });
});

test('a probe that fails is made again, and one without an answer ends the restore', async () => {
  const failing = new Set<BitcoinScriptType>(['bip84', 'bip44']);
  const retried = discoverScriptType(async (type) => {
    // Deleting gives true only the first time, so these two types fail once and then answer.
    if (failing.delete(type)) {
      throw new Error('the server closed the connection');
    }
    return probeOf(type, { bip44: [1n, 1] });
  });
  expect(await retried).toMatchObject({ path: 'bip44' });

  const hanging = discoverScriptType(async (type) =>
    type === 'bip49' ? new Promise(() => {}) : probeOf(type, { bip84: [9n, 1] }),
  );
  // Set up before the clock moves, so that the rejection finds a handler when it comes.
  const outcome = expect(hanging).rejects.toEqual(
    new RestoreDiscoveryException('No discovery answer for bip49: Error: no answer within 240 s'),
  );
  await vi.advanceTimersByTimeAsync(240_000);
  await outcome;
});
