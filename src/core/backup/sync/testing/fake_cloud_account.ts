import { BackupCrypto } from '../../format/backup_crypto';
import type { BackupGenerationStore, FetchedObject } from '../../transport/backup_generation_store';
import { CloudAccountStatus } from '../../transport/cloud_account_status';
import { CloudStoreException } from '../../transport/cloud_store_exception';
import { type RemoteObjectKind, RemoteObjectRef } from '../../transport/remote_object_ref';

type Call = 'accountStatus' | 'put' | 'list' | 'fetch' | 'delete';

/** A cloud account in memory, for as many devices as a test has. */
export class FakeCloudAccount implements BackupGenerationStore {
  readonly provider = 'googleDrive';
  readonly supportsHeadHint = false;
  status = new CloudAccountStatus({
    provider: 'googleDrive',
    status: 'available',
    accountId: 'account',
    accountLabel: 'somebody@example.org',
  });
  /** Whether a listing says what was uploaded. */
  listsDigests = true;
  /** Answers the error that a call meets, or null to let it pass. For listings the id is that of the kind. */
  fail: (call: Call, id: string) => Error | null = () => null;
  /** Nothing answers any more. */
  hang = false;
  /** All calls so far, as "fetch gen_1". */
  readonly calls: string[] = [];
  /** By kind and id, as "generation gen_1". What a test puts here has no digest in its listing. */
  readonly objects = new Map<string, Uint8Array>();
  readonly #refs = new Map<string, RemoteObjectRef>();

  async authorize(): Promise<CloudAccountStatus> {
    return this.accountStatus();
  }

  async accountStatus(): Promise<CloudAccountStatus> {
    await this.#check('accountStatus', 'account');
    return this.status;
  }

  async putImmutable(kind: RemoteObjectKind, stableId: string, bytes: Uint8Array): Promise<RemoteObjectRef> {
    await this.#check('put', stableId);
    const key = `${kind} ${stableId}`;
    const digest = await BackupCrypto.largeSha256Hex(bytes);
    const stored = this.#refs.get(key);
    if (stored && stored.digest !== digest) {
      throw new CloudStoreException('conflict', `${key} exists`);
    }
    const fields = { kind, stableId, sizeBytes: bytes.length, digest, serverModifiedAtMs: null };
    const ref = stored ?? new RemoteObjectRef(fields);
    this.#refs.set(key, ref);
    this.objects.set(key, bytes.slice());
    return ref;
  }

  async listAll(kind: RemoteObjectKind): Promise<readonly RemoteObjectRef[]> {
    await this.#check('list', kind);
    return [...this.objects].flatMap(([key, { length: sizeBytes }]) => {
      const [itsKind, stableId = ''] = key.split(' ');
      const digest = this.listsDigests ? (this.#refs.get(key)?.digest ?? null) : null;
      return itsKind === kind
        ? [new RemoteObjectRef({ kind, stableId, sizeBytes, digest, serverModifiedAtMs: null })]
        : [];
    });
  }

  async fetchByStableId(kind: RemoteObjectKind, stableId: string): Promise<FetchedObject> {
    await this.#check('fetch', stableId);
    const bytes = this.objects.get(`${kind} ${stableId}`);
    if (!bytes) {
      throw new CloudStoreException('notFound', `no ${kind} ${stableId}`);
    }
    return { bytes: bytes.slice() };
  }

  async deleteByStableId(kind: RemoteObjectKind, stableId: string): Promise<void> {
    await this.#check('delete', stableId);
    this.objects.delete(`${kind} ${stableId}`);
    this.#refs.delete(`${kind} ${stableId}`);
  }

  async readHeadHint(): Promise<null> {
    return null;
  }

  writeHeadHint(): Promise<never> {
    return Promise.reject(new CloudStoreException('unsupported', 'no head'));
  }

  async #check(call: Call, id: string): Promise<void> {
    this.calls.push(`${call} ${id}`);
    if (this.hang) {
      await new Promise(() => {});
    }
    const error = this.fail(call, id);
    if (error) {
      throw error;
    }
  }
}
