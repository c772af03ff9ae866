import { withTimeLimit } from '#/toolkit/timers';
import { AppLogger } from '../../utils/logger';
import { richestPath } from '../accounts/richest_path';
import type { AccountProbe } from '../utxo/account_opener';
import type { UtxoServer } from '../utxo/utxo_server';
import type { UtxoState } from '../utxo/utxo_state';
import type { PathChoice } from '../utxo/utxo_wallet';
import { BitcoinCashPath } from './bitcoin_cash_path';

const probeLimitMs = 90_000;
const lastSharedBlock = 478_558;

interface PathSearch {
  /** To the server that the wallet is at. */
  readonly connect: () => UtxoServer;
  readonly nodeUrl: () => string;
  /** Gives whether there is another one. */
  readonly leaveNode: () => Promise<boolean>;
  readonly probe: (server: UtxoServer, path: BitcoinCashPath) => Promise<AccountProbe>;
}

interface PathProbe extends AccountProbe {
  readonly transactionCount: number;
}

/**
 * Looks where the coins of a phrase lie. Its choice is presumed when nothing was found, and neither the server nor the next
 * one has answered for both paths.
 */
export async function findBitcoinCashPath(search: PathSearch): Promise<PathChoice<BitcoinCashPath>> {
  const probes = new Map<BitcoinCashPath, PathProbe>();
  await probeInto(probes, search);
  if (probes.size < BitcoinCashPath.members.length && (await search.leaveNode())) {
    await probeInto(probes, search);
  }
  const path = richestPath(BitcoinCashPath.members, probes);
  const results = [...probes].map(
    ([name, { balance, transactionCount }]) => `${name} balance=${balance} postSplitTxs=${transactionCount}`,
  );
  AppLogger.i(`Bitcoin Cash restore: ${results.join(', ')} → ${path}`);
  const probe = probes.get(path) ?? null;
  const isUsed = probe !== null && (probe.balance > 0n || probe.transactionCount > 0);
  return { path, probe, isPresumed: !isUsed && probes.size < BitcoinCashPath.members.length };
}

/** Looks at the paths that are still missing. Never rejects. */
async function probeInto(
  probes: Map<BitcoinCashPath, PathProbe>,
  { connect, nodeUrl, probe }: PathSearch,
): Promise<void> {
  let server: UtxoServer;
  try {
    server = connect();
  } catch (error) {
    AppLogger.w(`Bitcoin Cash restore: no probe on ${nodeUrl()}: ${error}`);
    return;
  }
  const look = async (path: BitcoinCashPath) => {
    try {
      const found = await withTimeLimit(probe(server, path), probeLimitMs, () => {
        throw new Error('no answer in time');
      });
      probes.set(path, { ...found, transactionCount: ownTransactionCount(found.state) });
    } catch (error) {
      AppLogger.w(`Bitcoin Cash restore: ${path} probe failed (no signal): ${error}`);
    }
  };
  const missing = BitcoinCashPath.members.filter((path) => !probes.has(path));
  try {
    await Promise.all(missing.map(look));
  } finally {
    server.close();
  }
}

/** Those before the split are on Bitcoin's path for everybody who had bitcoins then. */
function ownTransactionCount({ histories }: UtxoState): number {
  const own = [...histories.values()].flat().filter(({ height }) => height < 1 || height > lastSharedBlock);
  return new Set(own.map(({ txid }) => txid)).size;
}
