import { CloudStoreException } from '../../transport/cloud_store_exception';
import type { RemoteObjectKind } from '../../transport/remote_object_ref';
import { FakeCloudAccount } from './fake_cloud_account';

/** The folder of one phone, which a cloud client keeps in step with the others when it has a connection. */
export class FolderOfPhone extends FakeCloudAccount {
  readonly #deleted: Set<string>;
  /** Whether the next upload arrives without an answer. */
  losesAnswer = false;

  constructor(deleted: Set<string>) {
    super();
    this.#deleted = deleted;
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
