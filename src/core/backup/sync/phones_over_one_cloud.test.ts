import { expect, test } from 'vitest';
import { seedRecord } from '../format/testing/seed_texts';
import { CloudStoreException } from '../transport/cloud_store_exception';
import type { RemoteObjectKind } from '../transport/remote_object_ref';
import { SyncUpToDate } from './sync_outcome';
import { FakeCloudAccount } from './testing/fake_cloud_account';
import { type BackupPhone, newBackupPhone } from './testing/new_backup_phone';

/** The same numbers in each run. */
function drawsOf(seed: number): (below: number) => number {
  let state = seed * 2_654_435_761 + 1;
  return (below) => {
    state = (Math.imul(state ^ (state >>> 15), 0x2c1b3c6d) + 0x9e3779b9) | 0;
    return ((state ^ (state >>> 13)) >>> 0) % below;
  };
}

/** The folder of one phone, which a cloud client keeps in step with the others when it has a connection. */
class FolderOfPhone extends FakeCloudAccount {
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

const ids = ['anna', 'ben', 'cleo', 'dora'];

async function play(seed: number) {
  const draw = drawsOf(seed);
  const deleted = new Set<string>();
  const folders = ['a', 'b', 'c'].map(() => new FolderOfPhone(deleted));
  const phones = folders.map((folder, index) =>
    newBackupPhone(folder, `phone${index}`, {
      random: (length) => Uint8Array.from({ length }, () => draw(256)),
    }),
  );
  /** What somebody saw when he typed something else, or deleted it. */
  const replaced = new Set<unknown>();
  let typed = 0;
  const wallet = seedRecord('<ethereum>');

  async function edit(phone: BackupPhone): Promise<void> {
    const id = ids[draw(ids.length)] ?? '';
    typed += 1;
    const what = draw(6);
    if (what === 0) {
      replaced.add(phone.app.registry.byId('ethereum_1')?.displayName);
      await phone.app.registry.rename('ethereum_1', `wallet ${typed}`);
      return;
    }
    replaced.add(phone.contacts.get(id)?.name);
    if (what === 1) {
      phone.contacts.delete(id);
    } else {
      phone.write(id, `${id} ${typed}`);
    }
  }

  const meet = async (arrives: () => boolean) => {
    for (const folder of folders) {
      for (const other of folders) {
        await folder.takeFrom(other, arrives);
      }
    }
  };

  for (const phone of phones) {
    await phone.addWallet(wallet);
    await phone.service.enable();
    await meet(() => draw(3) > 0);
  }
  for (let step = 0; step < 40; step += 1) {
    const index = draw(phones.length);
    const phone = phones[index];
    const folder = folders[index];
    if (!phone || !folder) {
      continue;
    }
    await edit(phone);
    phone.clock.advance(60_000);
    const trouble = draw(6);
    folder.losesAnswer = trouble === 0;
    // While it runs the user goes on typing.
    phone.app.contactsCollector.onRead = () => {
      if (draw(4) === 0) {
        void edit(phone);
      }
    };
    const killed = trouble === 1 ? phone.killAfter(draw(40)) : new Promise(() => {});
    await Promise.race([phone.service.sync('manual'), killed]);
    phone.app.contactsCollector.onRead = () => {};
    if (trouble === 1) {
      phone.restart();
    }
    if (draw(3) === 0) {
      await meet(() => draw(3) > 0);
    }
  }

  const rounds: string[][] = [];
  do {
    await meet(() => true);
    const outcomes: string[] = [];
    for (const phone of phones) {
      outcomes.push((await phone.service.sync('manual')).constructor.name);
      await meet(() => true);
    }
    rounds.push(outcomes);
  } while (rounds.length < 8 && rounds.at(-1)?.some((name) => name !== SyncUpToDate.name));
  const shown = phones.map(({ app, names }) => ({
    ...names,
    wallet: app.registry.byId('ethereum_1')?.displayName,
  }));
  const undone = Object.values(shown[0] ?? {}).filter((name) => replaced.has(name));
  return { rounds: rounds.length, shown, undone };
}

test.each([2, 6, 8, 11])(
  'phones that part, lose answers and end in the middle become equal, and nothing typed last is gone (%i)',
  async (seed) => {
    const { rounds, shown, undone } = await play(seed);
    expect(undone).toEqual([]);
    expect(shown).toEqual(shown.map(() => shown[0]));
    expect(rounds).toBeLessThan(8);
  },
);
