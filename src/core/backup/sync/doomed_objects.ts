import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import type { BackupGenerationStore } from '../transport/backup_generation_store';
import type { RemoteObjectRef } from '../transport/remote_object_ref';
import type { DoomedNote } from './doomed_note';
import type { SyncStateStore } from './sync_state_store';

/** All that the account lists. */
export interface AccountListing {
  readonly generations: readonly RemoteObjectRef[];
  readonly keysets: readonly RemoteObjectRef[];
}

/**
 * A phrase that was removed from the backup lies in all that is older. One deletion may fail, the app may end between
 * two of them, and a computer that slept may bring old files back. So they are noted first, and deleted whenever they
 * are listed again.
 */
export class DoomedObjects {
  readonly #store: Pick<BackupGenerationStore, 'deleteByStableId'>;
  readonly #states: SyncStateStore;

  constructor(store: Pick<BackupGenerationStore, 'deleteByStableId'>, states: SyncStateStore) {
    this.#store = store;
    this.#states = states;
  }

  /** To be called before the successor is uploaded: it may arrive without an answer, or the app end right after it. */
  async plan(doomedNext: DoomedNote): Promise<void> {
    await this.#states.update((state) => state.copyWith({ doomedNext }));
  }

  /** Notes what was planned, if its successor is one of these. */
  async confirm(arrived: ReadonlySet<string>): Promise<void> {
    const { doomedNext } = await this.#states.read();
    if (doomedNext && arrived.has(doomedNext.successorId)) {
      await this.note(doomedNext);
      await this.#states.update((state) => state.copyWith({ doomedNext: null }));
    }
  }

  /** To be called once the successor lies in the account and was read back, and before anything is deleted. */
  async note({ generations, keysets, successorId }: DoomedNote): Promise<void> {
    await this.#states.update((state) => {
      const { doomed } = state;
      return state.copyWith({
        doomed: {
          successorId,
          generations: [...new Set([...(doomed?.generations ?? []), ...generations])],
          keysets: [...new Set([...(doomed?.keysets ?? []), ...keysets])],
        },
      });
    });
  }

  /** Gives what is left of the listing. */
  async sweep(listing: AccountListing): Promise<AccountListing> {
    const { doomed, lastVerifiedGenerationId } = await this.#states.read();
    if (!doomed || !hasSuccessor(listing, doomed, lastVerifiedGenerationId)) {
      return listing;
    }
    return {
      generations: await this.#without(listing.generations, new Set(doomed.generations)),
      keysets: await this.#without(listing.keysets, new Set(doomed.keysets)),
    };
  }

  async #without(
    listed: readonly RemoteObjectRef[],
    doomed: ReadonlySet<string>,
  ): Promise<readonly RemoteObjectRef[]> {
    for (const { kind, stableId } of listed.filter((object) => doomed.has(object.stableId))) {
      try {
        await this.#store.deleteByStableId(kind, stableId);
      } catch (error) {
        AppLogger.w(`CloudBackup: could not delete old ${kind} ${stableId} (${errorType(error)}).`);
      }
    }
    return listed.filter(({ stableId }) => !doomed.has(stableId));
  }
}

/** A cloud may also have lost what was uploaded last. Then the old ones are all that is left of other wallets. */
function hasSuccessor(
  { generations }: AccountListing,
  doomed: DoomedNote,
  lastVerified: string | null,
): boolean {
  return generations.some(
    ({ stableId }) =>
      stableId === doomed.successorId ||
      (stableId === lastVerified && !doomed.generations.includes(stableId)),
  );
}
