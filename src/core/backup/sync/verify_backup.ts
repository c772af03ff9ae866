import { accountKeyFor } from './account_key';
import { VerifyOutcome } from './account_outcomes';
import { backedUpWalletsOf } from './backed_up_wallets_of';
import type { CloudBackupTools } from './cloud_backup_parts';
import { readAccount } from './read_account';
import { walletsMissingIn } from './read_lost_again';

/**
 * Opens the newest backup and says what is in it. Throws when the account can't be read. A backup that lacks what this device
 * has put there is mended first, by `sync`.
 */
export async function verifyBackup(
  tools: CloudBackupTools,
  sync: () => Promise<unknown>,
): Promise<VerifyOutcome> {
  const { clock, coverage, decoyLoaded, registry, states, store } = tools;
  const { accountKey, enabled } = await states.read();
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
  let account = await readAccount(tools);
  if (await lacksOwn(tools, account)) {
    await sync();
    account = await readAccount(tools);
  }
  const { resolution, snapshot } = account;
  const [newest] = resolution.branches;
  if (!newest) {
    return VerifyOutcome.failed(snapshot.isEmpty ? 'no backup in the account' : 'no readable generation');
  }
  if (await lacksOwn(tools, account)) {
    return VerifyOutcome.failed('the newest backup of this device is not there');
  }
  const { createdAtMs, generationId, lamport } = newest.header;
  if (generationId === (await states.read()).lastVerifiedGenerationId) {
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

/** Whether something can't be found there that this device has put there, or has seen there. */
async function lacksOwn(
  tools: Pick<CloudBackupTools, 'coverage' | 'states'>,
  { resolution: { branches }, snapshot: { dag } }: Awaited<ReturnType<typeof readAccount>>,
): Promise<boolean> {
  const { lastVerifiedGenerationId: own } = await tools.states.read();
  return (
    (own !== null && !dag.isIn(own, branches)) ||
    (await walletsMissingIn(branches, tools.coverage)).length > 0
  );
}
