/*
 * Lets three phones, each with its own folder as cloud, go through forty random steps and then
 * syncs them until nothing is left to do. A step edits one phone, runs one action of its backup
 * service, may lose an answer or kill the phone, and may bring the folders together or remove a
 * generation. Every choice, and every random byte the phones get, comes from the one draw made
 * from the seed, so an added or reordered draw changes the rest of the run.
 */
import { expect, test } from 'vitest';
import { seedRecord } from '../format/testing/seed_texts';
import { SyncUpToDate } from './sync_outcome';
import { drawsOf } from './testing/draws_of';
import { bringTogether, FolderOfPhone } from './testing/folder_of_phone';
import { type BackupPhone, newBackupPhone } from './testing/new_backup_phone';

const ids = ['anna', 'ben', 'cleo', 'dora'];

async function play(seed: number) {
  const draw = drawsOf(seed);
  const deleted = new Set<string>();
  const cut = new Set<string>();
  const folders = ['a', 'b', 'c'].map(() => new FolderOfPhone(deleted, cut));
  const phones = folders.map((folder, index) =>
    newBackupPhone(folder, `phone${index}`, {
      random: (length) => Uint8Array.from({ length }, () => draw(256)),
    }),
  );
  /** What somebody saw when he typed something else, or deleted it. */
  const replaced = new Set<unknown>();
  // Counts up with each edit, so no typed text comes twice: 'ben 7' cannot be typed again after it
  // was replaced. Without this the check of undone could take a new text for an old one.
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
    // Must be read before the write or deletion below, which changes what the phone shows.
    replaced.add(phone.contacts.get(id)?.name);
    if (what === 1) {
      phone.contacts.delete(id);
    } else {
      phone.write(id, `${id} ${typed}`);
    }
  }

  /** One sync, also as a part of what a user may ask for. */
  async function bringInStep({ service }: BackupPhone): Promise<void> {
    const what = draw(12);
    if (what === 0) {
      await service.disable();
    } else if (what === 1) {
      const plan = await service.planRestore();
      await service.adoptRestore(plan, new Map([[wallet.fingerprint, 'ethereum_1']]));
    } else if (what === 2 || !(await service.status()).enabled) {
      // A phone that was switched off is switched on here instead of synced. While the backup is
      // on, the draws 3 to 11 lead to a sync.
      await service.enable();
    } else {
      await service.sync('manual');
    }
  }

  for (const phone of phones) {
    await phone.addWallet(wallet);
    await phone.service.enable();
    await bringTogether(folders, () => draw(3) > 0);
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
    // Without a kill this promise never settles, so the race waits for the action itself. Errors
    // of the action are swallowed, since a lost answer may make it fail.
    const killed = trouble === 1 ? phone.killAfter(draw(40)) : new Promise(() => {});
    await Promise.race([bringInStep(phone).catch(() => {}), killed]);
    phone.app.contactsCollector.onRead = () => {};
    if (trouble === 1) {
      phone.restart();
    }
    if (draw(3) === 0) {
      await bringTogether(folders, () => draw(3) > 0);
    }
    const newest = [...folder.objects.keys()].findLast((key) => key.startsWith('generation')) ?? '';
    const loss = draw(16);
    if (loss === 0) {
      cut.add(newest);
    } else if (loss === 1) {
      // Takes the generation out of all three folders at once, while the case above only adds its
      // key to the shared set.
      for (const { objects } of folders) {
        objects.delete(newest);
      }
    }
  }

  for (const { service } of phones) {
    await service.enable();
  }
  const rounds: string[][] = [];
  // Ends when all three phones report SyncUpToDate in the same round, or after eight rounds. The
  // test asks for fewer than eight, so the seventh round must be quiet at the latest.
  do {
    await bringTogether(folders);
    const outcomes: string[] = [];
    for (const phone of phones) {
      outcomes.push((await phone.service.sync('manual')).constructor.name);
      await bringTogether(folders);
    }
    rounds.push(outcomes);
  } while (rounds.length < 8 && rounds.at(-1)?.some((name) => name !== SyncUpToDate.name));
  const shown = phones.map(({ app, names }) => ({
    ...names,
    wallet: app.registry.byId('ethereum_1')?.displayName,
  }));
  // Looking at the first phone is enough, as the test also demands that all phones show the same.
  const undone = Object.values(shown[0] ?? {}).filter((name) => replaced.has(name));
  return { rounds: rounds.length, shown, undone };
}

test.each([2, 4, 8, 12])(
  'phones that part, lose answers and end in the middle become equal, and nothing typed last is gone (%i)',
  async (seed) => {
    const { rounds, shown, undone } = await play(seed);
    expect(undone).toEqual([]);
    expect(shown).toEqual(shown.map(() => shown[0]));
    expect(rounds).toBeLessThan(8);
  },
);
