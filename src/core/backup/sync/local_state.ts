/*
 * Collects the records of each section once and makes the digests from those same records, so that
 * both describe the same state. The digest of the wallets comes from the registry and the coverage
 * instead. `digestsOf` also serves callers that already hold records.
 */
import type { WalletRegistry } from '../../registry/wallet_registry';
import { CollectContext } from '../collectors/collect_context';
import type { CollectorSet } from '../collectors/collector_set';
import type { RecordData } from '../format/records/record_set';
import type { SeedCoverageStore } from '../seeds/seed_coverage_store';
import { refuseWithoutRealProfile } from './account_errors';
import { collectLocalDigests, type LocalDigests } from './local_digests';
import { collectWalletNames, walletNamesSection } from './wallet_names';

export interface LocalStores {
  readonly collectors: CollectorSet;
  readonly coverage: SeedCoverageStore;
  readonly registry: Pick<WalletRegistry, 'all' | 'takeName'>;
  /** Also true while the profile changes. */
  readonly decoyLoaded: () => boolean;
}

/** What the stores of this device held at one moment. */
export interface LocalState {
  readonly context: CollectContext;
  /** By section, and the names of the wallets. */
  readonly sections: ReadonlyMap<string, RecordData>;
  readonly digests: LocalDigests;
}

export async function collectLocalState(stores: LocalStores): Promise<LocalState> {
  const { collectors, coverage, decoyLoaded, registry } = stores;
  const records = registry.all;
  const context = new CollectContext(await coverage.identityMap(records));
  const sections = new Map<string, RecordData>();
  // The check below is repeated for each section, since every `await` before it gives other code
  // time to start a change of profile.
  for (const collector of collectors.collectors) {
    // Whoever changes the profile waits for us.
    refuseWithoutRealProfile(decoyLoaded);
    sections.set(collector.codec.name, await collector.collect(context));
  }
  // Comes before the names are added to `sections`, or they would be hashed as a section too,
  // though the digest of the wallets already covers them.
  const digests = await digestsOf(sections, { coverage, records });
  sections.set(walletNamesSection, await collectWalletNames(stores));
  return { context, sections, digests };
}

export function digestsOf(
  sections: ReadonlyMap<string, RecordData>,
  wallets?: Parameters<typeof collectLocalDigests>[2],
): Promise<LocalDigests> {
  const collectors = [...sections].map(([name, records]) => ({
    codec: { name },
    // Hands out what was already collected, so the stores aren't read a second time.
    collect: async () => records,
  }));
  return collectLocalDigests({ collectors }, null, wallets);
}
