import { accountKeyFor } from './account_key';
import { VerifyOutcome } from './account_outcomes';
import { backedUpWalletsOf } from './backed_up_wallets_of';
import type { CloudBackupTools } from './cloud_backup_parts';
import { readAccount } from './read_account';

/** Opens the newest backup and says what is in it. Throws when the account can't be read. */
export async function verifyBackup(tools: CloudBackupTools): Promise<VerifyOutcome> {
  const { clock, coverage, decoyLoaded, registry, states, store } = tools;
  const { accountKey, enabled, lastVerifiedGenerationId } = await states.read();
  if (!enabled || decoyLoaded()) {
    return VerifyOutcome.failed('cloud backup is not enabled');
  }
  const status = await store.accountStatus();
  if (!status.isAvailable) {
    return VerifyOutcome.failed(`account ${status.status}`);
  }
  if (accountKey !== null && accountKey !== accountKeyFor(status)) {
    return VerifyOutcome.failed('a different provider account is signed in');
  }
  const { resolution, snapshot } = await readAccount(tools);
  const [newest] = resolution.branches;
  if (!newest) {
    return VerifyOutcome.failed(snapshot.isEmpty ? 'no backup in the account' : 'no readable generation');
  }
  const { createdAtMs, generationId, lamport } = newest.header;
  if (generationId === lastVerifiedGenerationId) {
    const nowMs = clock.now();
    const remoteGenerationCount = snapshot.generationRefs.size;
    await states.update((state) =>
      state.copyWith({ lastVerifiedAtMs: nowMs, lastRemoteCheckAtMs: nowMs, remoteGenerationCount }),
    );
  }
  const names = new Map<string, string>();
  const fingerprints = new Set<string>();
  for (const { fingerprint, key } of await coverage.all()) {
    const wallet = registry.byId(key);
    // What is known of a wallet that was deleted here doesn't bring it back.
    if (fingerprint !== null && wallet) {
      fingerprints.add(fingerprint);
      if (wallet.displayName !== '') {
        names.set(fingerprint, wallet.displayName);
      }
    }
  }
  return new VerifyOutcome({
    ok: true,
    detail: `generation ${generationId} decrypts and validates`,
    generationId,
    lamport,
    createdAtMs,
    wallets: backedUpWalletsOf(newest.payload, { fingerprints, names }),
  });
}
