/*
 * Turns the result of reading one wallet's phrase into stored state. A captured phrase is sealed
 * into the outbox and then noted in the coverage, while a skip or a failure touches the coverage
 * alone. The coverage entry is what later tells whether the wallet counts as backed up, so a
 * passing failure must not replace a good one.
 */
import type { DeviceClock } from '#/platform/clock/device_clock';
import type { WalletRecord } from '../../registry/wallet_record';
import type { WalletRegistry } from '../../registry/wallet_registry';
import { AppLogger } from '../../utils/logger';
import type { AccountKeyset } from '../format/account_keyset';
import { isKeystoreCoin } from './engine_wallet_secret_reader';
import { SeedCaptured, type SeedCaptureResult, SeedSkipped } from './seed_capture_result';
import { SeedCoverage } from './seed_coverage';
import type { SeedCoverageStore } from './seed_coverage_store';
import type { SeedOutbox } from './seed_outbox';

export interface CaptureStores {
  readonly coverage: SeedCoverageStore;
  readonly outbox: SeedOutbox;
  readonly registry: Pick<WalletRegistry, 'all' | 'byId' | 'isDamaged' | 'setHasPassphrase'>;
  readonly clock: Pick<DeviceClock, 'now'>;
}

/**
 * Null means that nothing is recorded: the wallet's coverage stays as it was.
 */
const skipReasons = {
  watchOnly: 'Watch-only wallet (no spend key)',
  noSeed: 'The wallet has no recovery phrase',
  decoy: null,
};

/** Keeps what a reading has found. True when a phrase was sealed. */
export async function commitCapture(
  stores: CaptureStores,
  wallet: WalletRecord,
  result: SeedCaptureResult,
  keyset: AccountKeyset,
): Promise<boolean> {
  const { clock, coverage } = stores;
  if (result instanceof SeedCaptured) {
    await seal(stores, wallet, result, keyset);
    return true;
  }
  const { coin, id: key } = wallet;
  const changed = { key, coin: coin.name, updatedAtMs: clock.now() };
  if (result instanceof SeedSkipped) {
    const reason = skipReasons[result.reason];
    if (reason !== null) {
      await coverage.put(new SeedCoverage({ ...changed, state: 'skipped', reason }));
    }
    return false;
  }
  const { message: reason, transient } = result;
  // A wallet without an entry gives a null fingerprint and no state, so its failure is recorded
  // below.
  const { fingerprint = null, state } = (await coverage.forWallet(key)) ?? {};
  // An engine that is busy now says nothing against a phrase sealed earlier. A lasting failure
  // does go on and replaces even `captured`, though it keeps the fingerprint.
  if (transient && (state === 'captured' || state === 'published')) {
    AppLogger.i(`CloudBackup: "${key}" not re-read (${reason}); its sealed record stands.`);
    return false;
  }
  const log = transient ? AppLogger.i : AppLogger.w;
  log(`CloudBackup: capture of "${key}" ${transient ? 'deferred' : 'failed'}: ${reason}`);
  await coverage.put(
    new SeedCoverage({ ...changed, state: transient ? 'deferred' : 'failed', fingerprint, reason }),
  );
  return false;
}

async function seal(
  { clock, coverage, outbox, registry }: CaptureStores,
  { coin, hasPassphrase, id }: WalletRecord,
  { record, verified }: SeedCaptured,
  keyset: AccountKeyset,
): Promise<void> {
  const updatedAtMs = clock.now();
  // Must come before the coverage: if the app ends in between, the phrase is sealed but not yet
  // noted. The other way round, a wallet would be called captured with nothing sealed for it.
  await outbox.put(record, keyset, updatedAtMs);
  const { fingerprint } = record;
  await coverage.put(
    new SeedCoverage({ key: id, coin: coin.name, state: 'captured', fingerprint, updatedAtMs }),
  );
  // Engines give a phrase that needs none, whatever the wallet was restored with.
  if (isKeystoreCoin(coin) && (verified || hasPassphrase === null)) {
    // A verified reading corrects what the registry says, and an unverified one only fills in an
    // unknown. With `false` on record, an unverified `true` changes nothing.
    await registry.setHasPassphrase(id, record.hasPassphrase);
  }
  AppLogger.i(`CloudBackup: sealed ${coin.name} "${id}"${verified ? ' (verified)' : ''}.`);
}
