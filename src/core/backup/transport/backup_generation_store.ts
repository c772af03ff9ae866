import type { CloudAccountStatus } from './cloud_account_status';
import type { CloudProvider } from './cloud_provider';
import type { RemoteObjectKind, RemoteObjectRef } from './remote_object_ref';

export interface FetchedObject {
  readonly bytes: Uint8Array;
}

/** Which version of the head slot was read or written. */
export interface HeadHint {
  readonly tag: string;
}

/**
 * The user's cloud account, as a store of objects that never change. It knows nothing of what is in them, tries nothing
 * twice, and takes overlapping calls. What goes wrong is a `CloudStoreException`.
 */
export interface BackupGenerationStore {
  readonly provider: CloudProvider;
  /** Whether the account has a slot that can be compared and swapped. */
  readonly supportsHeadHint: boolean;
  /** May ask the user to sign in or to agree: for what the user began. */
  authorize(): Promise<CloudAccountStatus>;
  /** Only reports. */
  accountStatus(): Promise<CloudAccountStatus>;
  /** The same bytes can be put again. Others under an id that is taken are a "conflict", and nothing changes. */
  putImmutable(
    kind: RemoteObjectKind,
    stableId: string,
    bytes: Uint8Array,
    properties?: Readonly<Record<string, string>>,
  ): Promise<RemoteObjectRef>;
  listAll(kind: RemoteObjectKind): Promise<readonly RemoteObjectRef[]>;
  fetchByStableId(kind: RemoteObjectKind, stableId: string): Promise<FetchedObject>;
  deleteByStableId(kind: RemoteObjectKind, stableId: string): Promise<void>;
  readHeadHint(): Promise<HeadHint | null>;
  /** `expectedTag`: of the version that was last read, null when there was none. */
  writeHeadHint(value: Uint8Array, expectedTag: string | null): Promise<HeadHint>;
}
