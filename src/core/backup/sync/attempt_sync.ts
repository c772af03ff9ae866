/*
 * Runs one sync, which ends with nothing to do, with a newer generation taken over, or with a new
 * one published; the last two both return SyncPublished. The account is checked and read first,
 * then the keysets are opened and the state of this device is collected, and only then are the two
 * compared. Resolving the tips is put off until it is needed: for news, for a trigger by the user,
 * or for an account whose tip isn't the known one. What stands in the way is thrown.
 */
import { AppLogger } from '../../utils/logger';
import { SeedRecord } from '../format/seeds/seed_record';
import { wipeKeysets } from '../format/wipe_keysets';
import type { CloudAccountStatus } from '../transport/cloud_account_status';
import { cloudProviderNames } from '../transport/cloud_provider';
import { CloudStoreException } from '../transport/cloud_store_exception';
import { accountKeyFor } from './account_key';
import type { BranchResolution } from './branch_resolution';
import { captureMissing } from './capture_missing';
import type { CloudBackupTools } from './cloud_backup_parts';
import { withoutTrouble } from './cloud_backup_sync_state';
import { ensureKeyset } from './ensure_keyset';
import { changedSections } from './local_digests';
import { collectLocalState, type LocalState } from './local_state';
import { publishBackup } from './publish_backup';
import { requireSameAccount } from './read_account';
import { readLostAgain } from './read_lost_again';
import { refuseGoneBackups, refuseOldList } from './refuse_old_list';
import type { RemoteSnapshot } from './remote_snapshot';
import { PauseException } from './sync_exceptions';
import { SyncPublished, SyncUpToDate } from './sync_outcome';
import { isUserTrigger, type SyncTrigger } from './sync_trigger';
import { takeOverGeneration } from './take_over_generation';

/** The account as whoever calls has just read it. He has seen to the keyset and the phrases too. */
export interface AccountReading {
  readonly snapshot: RemoteSnapshot;
  /** Null: it could not be read. */
  readonly resolution: BranchResolution | null;
}

/** Compares this device with the account, and brings both to the same state. Throws what keeps it from that. */
export async function attemptSync(
  tools: CloudBackupTools,
  trigger: SyncTrigger,
  reading: AccountReading | null,
): Promise<SyncUpToDate | SyncPublished> {
  const { catalog, keysets, states } = tools;
  const { hasOtherPassword } = await checkAccount(tools);
  // A snapshot handed in by the caller is used up here: its keysets are wiped at the end like
  // those of one read here, so the caller can't open anything with them afterwards.
  const snapshot = reading?.snapshot ?? (await catalog.snapshot());
  const missing = snapshot.trulyMissingParents.length;
  if (missing > 0) {
    AppLogger.d(`CloudBackup: ${missing} referenced parent(s) not listed (pruned or not yet visible).`);
  }
  const state = await states.read();
  const { lastVerifiedGenerationId: lastVerified } = state;
  // An empty account is normal for a device that has verified nothing yet, so lastVerified must be
  // set. A keyset that is still listed also keeps this check from throwing.
  if (lastVerified !== null && snapshot.isEmpty && snapshot.keysetRefs.size === 0) {
    throw new CloudStoreException(
      'remoteDeleted',
      'the backup this device published is no longer in the account',
    );
  }
  refuseOldList(snapshot, state);
  // Has to happen before the keysets are read below, since an empty list of them throws.
  if (!reading) {
    await ensureKeyset(tools, snapshot);
    await captureMissing(tools, trigger);
  }
  // The try starts right after this read, so that the finally wipes the keysets on every return
  // and throw that follows.
  const known = await keysets.readAll();
  try {
    const [current, ...others] = known;
    if (!current) {
      throw new Error('the keyset has gone');
    }
    await tools.decoys?.captureMissing(known);
    tools.reasons.look();
    const local = await collectLocalState(tools);
    const newest = snapshot.dag.byId.get(lastVerified ?? '') ?? null;
    // A new device has nothing but the keysets of the account.
    const isLocked =
      newest !== null && newest.keysetId !== current.keysetId && !snapshot.keysetRefs.has(newest.keysetId);
    // A locked generation counts as news by itself, and hasNewsFor isn't even asked. Example: the
    // newest one was sealed with keyset A, the current keyset is B and the account lists only B. A
    // new device couldn't open that generation, so another has to be published.
    const hasNews = isLocked || (await hasNewsFor(tools, { keysets: known, local }));
    const isKnownTip = isOnlyTip(snapshot, lastVerified);
    // The short way out, without resolving any tip. A sync that the user asked for goes on even if
    // nothing seems to have changed.
    if (!hasNews && !isUserTrigger(trigger) && isKnownTip) {
      return await endUpToDate(tools, snapshot);
    }
    const resolution = reading?.resolution ?? (await tools.tips.resolve(snapshot));
    if (resolution.needsNewerApp !== null) {
      throw new PauseException('needsNewerApp', resolution.needsNewerApp);
    }
    // Also called with false, so that a flag set earlier goes away once no tip is locked. It comes
    // before refuseGoneBackups, whose throw would otherwise leave the old flag in place.
    await noteOtherPassword(tools, hasOtherPassword && hasLockedTip(resolution));
    refuseGoneBackups(resolution, snapshot, state);
    const lacksPhrases = await readLostAgain(tools, resolution.branches, trigger);
    // With no readable branch head is undefined, and with several forks isn't empty. Neither case
    // can be taken over, so both go on to publishBackup.
    const [head, ...forks] = resolution.branches;
    if (!hasNews && !lacksPhrases && head && forks.length === 0) {
      const { generationId } = head.header;
      if (generationId === lastVerified) {
        return await endUpToDate(tools, snapshot);
      }
      // Only a head that descends from the generation verified last is taken over. If G1 was
      // verified and the account has G1, G2 and G3 in a row, the head G3 has G1 among its
      // ancestors. A head without that link leads to a new generation, even though this device has
      // no news.
      if (lastVerified !== null && snapshot.dag.ancestorsOf(generationId).has(lastVerified)) {
        await takeOverGeneration(tools, { branch: head, local, snapshot });
        return new SyncPublished();
      }
    }
    await publishBackup(tools, { keysets: [current, ...others], local, resolution, snapshot });
    return new SyncPublished();
  } finally {
    wipeKeysets([...known, ...snapshot.keysets]);
  }
}

async function endUpToDate(
  { clock, states }: CloudBackupTools,
  { generationRefs }: RemoteSnapshot,
): Promise<SyncUpToDate> {
  await states.update((state) =>
    state.copyWith({
      ...withoutTrouble,
      lastRemoteCheckAtMs: clock.now(),
      remoteGenerationCount: generationRefs.size,
    }),
  );
  return new SyncUpToDate();
}

/**
 * Binds this device to an account: while accountKey is null, the key and provider of the account
 * in use are stored. The check goes first, while the stored key is still the one from before this
 * run.
 */
async function checkAccount(tools: CloudBackupTools): Promise<CloudAccountStatus> {
  const { states } = tools;
  const status = await requireSameAccount(tools);
  if ((await states.read()).accountKey === null) {
    await states.update((state) =>
      state.copyWith({
        accountKey: accountKeyFor(status),
        provider: cloudProviderNames[status.provider],
      }),
    );
  }
  return status;
}

/** Keys that were replaced under the right password since stay there too: nothing needs them. */
function hasLockedTip({ unreadableTips }: BranchResolution): boolean {
  // Only the tips count here, and only for this verdict. A corrupt tip says nothing about a
  // password.
  return unreadableTips.some(({ verdict }) => verdict === 'missingKeyset');
}

async function noteOtherPassword({ states }: CloudBackupTools, hasOtherPassword: boolean): Promise<void> {
  if ((await states.read()).hasOtherPassword !== hasOtherPassword) {
    await states.update((state) => state.copyWith({ hasOtherPassword }));
  }
}

interface DeviceNews {
  readonly keysets: Parameters<CloudBackupTools['outbox']['openAllWith']>[0];
  readonly local: LocalState;
}

/** Whether this device has something that the backup lacks. */
async function hasNewsFor(
  { decoys, outbox, states }: CloudBackupTools,
  { keysets, local }: DeviceNews,
): Promise<boolean> {
  const { dirty, lastVerifiedGenerationId, sectionDigests } = await states.read();
  const { entries } = await outbox.openAllWith(keysets);
  // One reason is enough, and the decoys are asked only if none of the others holds. Without
  // decoys that last question counts as no.
  return (
    dirty ||
    lastVerifiedGenerationId === null ||
    changedSections(sectionDigests, local.digests).size > 0 ||
    // What a later version has sealed only that one can publish.
    entries.some((entry) => entry instanceof SeedRecord) ||
    ((await decoys?.hasPending(keysets)) ?? false)
  );
}

/** Whether the account needs no second look: its one end is what this device knows. */
function isOnlyTip(
  { dag, entries, hasUnsupported, pendingDownloads }: RemoteSnapshot,
  generationId: string | null,
): boolean {
  // Corrupt tips don't count. With the known G2 beside a damaged G3 only G2 is left, and the
  // account can still pass as known.
  const [tip, ...others] = dag.tips.filter(
    (header) => entries.get(header.generationId)?.verdict !== 'corrupt',
  );
  // For an account without tips this is false even if generationId is null, because undefined is
  // not null. Such an account gets the full look.
  return (
    tip?.generationId === generationId &&
    others.length === 0 &&
    pendingDownloads.length === 0 &&
    !hasUnsupported
  );
}
