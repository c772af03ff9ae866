import { CloudStoreException } from '../../transport/cloud_store_exception';
import type { RemoteObjectKind } from '../../transport/remote_object_ref';
import { FakeCloudAccount } from './fake_cloud_account';

/** The folder of one phone, which a cloud client keeps in step with the others when it has a connection. */
export class FolderOfPhone extends FakeCloudAccount {
  readonly #deleted: Set<string>;
  /** What the cloud has only pieces of. */
  readonly #cut: ReadonlySet<string>;
  /** Whether the next upload arrives without an answer. */
  losesAnswer = false;

  /** All folders of one cloud share both. */
  constructor(deleted: Set<string>, cut: ReadonlySet<string> = new Set()) {
    super();
    this.#deleted = deleted;
    this.#cut = cut;
  }

  override async listAll(kind: RemoteObjectKind) {
    const listed = await super.listAll(kind);
    return listed.map((ref) =>
      this.#cut.has(`${kind} ${ref.stableId}`) ? ref.copyWith({ sizeBytes: ref.sizeBytes >> 1 }) : ref,
    );
  }

  override async fetchByStableId(kind: RemoteObjectKind, id: string) {
    if (this.#cut.has(`${kind} ${id}`)) {
      throw new CloudStoreException('notFound', 'not whole');
    }
    return super.fetchByStableId(kind, id);
  }

  override async putImmutable(kind: RemoteObjectKind, id: string, bytes: Uint8Array) {
    const ref = await super.putImmutable(kind, id, bytes);
    if (this.losesAnswer) {
      this.losesAnswer = false;
      throw new CloudStoreException('offline', 'no answer');
    }
    return ref;
  }

  override async deleteByStableId(kind: RemoteObjectKind, id: string) {
    await super.deleteByStableId(kind, id);
    this.#deleted.add(`${kind} ${id}`);
  }

  async takeFrom(other: FolderOfPhone, arrives: () => boolean): Promise<void> {
    for (const [key, bytes] of other.objects) {
      const [kind, id = ''] = key.split(' ');
      if (!this.objects.has(key) && !this.#deleted.has(key) && arrives()) {
        await super.putImmutable(kind as RemoteObjectKind, id, bytes);
      }
    }
    for (const key of this.#deleted) {
      this.objects.delete(key);
    }
  }
}

/** The cloud brings to each phone what the others have, as far as it arrives. */
export async function bringTogether(
  folders: readonly FolderOfPhone[],
  arrives: () => boolean = () => true,
): Promise<void> {
  for (const folder of folders) {
    for (const other of folders) {
      await folder.takeFrom(other, arrives);
    }
  }
}
