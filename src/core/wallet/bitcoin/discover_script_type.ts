/*
 * Finds out which script type a restored phrase was used with, by probing all of them at once.
 * Each type gets two tries within one time limit, and its balance and transaction count are noted.
 * If every type answered, richestPath picks one, and the result carries its probe along; otherwise
 * the search fails.
 */
import { withTimeLimit } from '#/toolkit/timers';
import { RestoreDiscoveryException } from '../../error/restore_discovery';
import { AppLogger } from '../../utils/logger';
import { PhaseTimer } from '../../utils/phase_timer';
import { richestPath } from '../accounts/richest_path';
import type { AccountProbe } from '../utxo/account_opener';
import type { PathChoice } from '../utxo/utxo_wallet';
import { BitcoinScriptType } from './bitcoin_script_type';

/**
 * Covers both tries of a type together, not each of them.
 */
const probeLimitMs = 240_000;

/**
 * Looks where the coins of a phrase lie. Throws a `RestoreDiscoveryException` when one of the types got no answer: the
 * coins could be there.
 */
export async function discoverScriptType(
  probe: (type: BitcoinScriptType) => Promise<AccountProbe>,
): Promise<PathChoice<BitcoinScriptType>> {
  const timer = new PhaseTimer();
  const seconds = () => Math.trunc(timer.totalMs / 1000);
  const probes = new Map<BitcoinScriptType, AccountProbe & { readonly transactionCount: number }>();
  const failures: string[] = [];
  // Each probe catches its own error, so this waits for all of them and the exception can name
  // every type that failed.
  await Promise.all(
    BitcoinScriptType.members.map(async (type) => {
      try {
        const found = await withTimeLimit(probeTwice(type, probe, timer), probeLimitMs, () => {
          throw new Error(`no answer within ${probeLimitMs / 1000} s`);
        });
        // A transaction that touches several addresses stands in several histories. The set counts
        // it once: a txid found under two addresses adds 1, not 2.
        const txids = [...found.state.histories.values()].flat().map(({ txid }) => txid);
        probes.set(type, { ...found, transactionCount: new Set(txids).size });
      } catch (error) {
        failures.push(`${type}: ${error}`);
      }
    }),
  );
  // One failure is enough, even when another type has coins.
  if (failures.length > 0) {
    const all = failures.join('; ');
    AppLogger.w(`Bitcoin restore: script discovery incomplete after ${seconds()} s (${all})`);
    throw new RestoreDiscoveryException(`No discovery answer for ${all}`);
  }
  const path = richestPath(BitcoinScriptType.members, probes);
  const results = [...probes].map(
    ([type, { balance, transactionCount }]) => `${type}: balance=${balance} txs=${transactionCount}`,
  );
  AppLogger.i(`Bitcoin restore: script discovery ${results.join(', ')} → ${path} in ${seconds()} s`);
  return { path, probe: probes.get(path) ?? null };
}

async function probeTwice(
  type: BitcoinScriptType,
  probe: (type: BitcoinScriptType) => Promise<AccountProbe>,
  timer: PhaseTimer,
): Promise<AccountProbe> {
  try {
    return await probe(type);
  } catch (error) {
    // The timer has run since the search began. A first try that fails only after 240 s is not
    // repeated.
    if (timer.totalMs >= probeLimitMs) {
      throw error; // Nobody waits any more.
    }
    AppLogger.w(`Bitcoin restore: ${type} probe failed, trying again: ${error}`);
    // A second failure is not caught here and ends up in the caller's list.
    return probe(type);
  }
}
