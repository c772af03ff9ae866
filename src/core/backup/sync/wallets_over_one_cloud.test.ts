/*
 * Plays random histories of three phones that share one cloud, each through a folder of its own,
 * and checks that all agree in the end. Draws from one seed decide which phone acts, what it does,
 * what goes wrong and when the folders exchange their contents. Closing rounds of exchange and
 * sync let things settle before the restore plan, the phrases found in stored generations and the
 * status on each phone are compared. A separate test follows one swap through the deletion and
 * return of its wallet.
 */
import { expect, test } from 'vitest';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { SwapHistoryStore } from '../../swaps/swap_history_store';
import { sampleSwap } from '../../swaps/testing/sample_swap';
import { SwapsCollector } from '../collectors/swaps_collector';
import { AccountKeyset } from '../format/account_keyset';
import { GenerationOpener } from '../format/generation_opener';
import { decodeJsonBytes } from '../format/json/decode_json_bytes';
import { removedWalletsOf } from '../format/removed_wallets';
import { seedsSection } from '../format/sections/seeds_section';
import { seedRecord } from '../format/testing/seed_texts';
import { keepSwapsOf } from '../seeds/keep_swaps_of_deleted';
import { CloudStoreException } from '../transport/cloud_store_exception';
import { drawsOf } from './testing/draws_of';
import { bringTogether, FolderOfPhone } from './testing/folder_of_phone';
import { type BackupPhone, newBackupPhone } from './testing/new_backup_phone';

const seeds = ['ethereum', 'bitcoin', 'zano', 'tron'].map((coin) => seedRecord(`<${coin}>`));

/** The wallets whose phrases lie anywhere in the account, also in old backups. */
async function phrasesIn({ objects }: FolderOfPhone): Promise<ReadonlySet<string>> {
  const stored = [...objects].map(([key, bytes]) => ({ id: key.split(' ')[1] ?? '', key, bytes }));
  const keysets = stored
    .filter(({ key }) => key.startsWith('keyset'))
    .map(({ bytes }) => AccountKeyset.fromStorageJson(decodeJsonBytes(bytes)));
  const found = new Set<string>();
  for (const { bytes, id, key } of stored) {
    const opened = key.startsWith('generation')
      ? await GenerationOpener.open({ bytes, id, digest: null }, keysets)
      : null;
    // One that doesn't open adds nothing: a phrase counts when at least one stored generation
    // gives it.
    if (opened?.verdict === 'verified') {
      for (const { id: fingerprint } of opened.payload.sectionOrEmpty(seedsSection).live) {
        found.add(fingerprint);
      }
    }
  }
  return found;
}

/** Gives what is wrong in the end. */
async function play(seed: number): Promise<string[]> {
  const draw = drawsOf(seed);
  const deleted = new Set<string>();
  const folders = ['a', 'b', 'c'].map(() => new FolderOfPhone(deleted));
  const phones = folders.map((folder, index) =>
    newBackupPhone(folder, `phone${index}`, {
      // The phones' random bytes come from the same draws as the events, so a seed that fails can
      // be played again.
      random: (length) => Uint8Array.from({ length }, () => draw(256)),
    }),
  );

  async function change(phone: BackupPhone): Promise<void> {
    const record = seeds[draw(seeds.length)] ?? seedRecord('<zano>');
    const id = `${record.coin}_1`;
    const isHere = phone.app.registry.byId(id) !== null;
    // Of the 8 values, 0 to 2 add the wallet when it is missing here, 3 deletes it from the phone,
    // 4 takes it out of the backup whether or not the phone has it, 5 puts it back when it is
    // here, and 6 and 7 change nothing.
    const what = draw(8);
    if (what < 3 && !isHere) {
      await phone.addWallet(record);
    } else if (what === 3) {
      await phone.app.registry.remove(id);
    } else if (what === 4) {
      await phone.service.removeSeedPermanently(record.fingerprint);
    } else if (what === 5 && isHere) {
      await phone.service.addBackToBackup(id);
    }
  }

  for (const phone of phones) {
    await phone.addWallet(seedRecord('<ethereum>'));
    await phone.service.enable();
    await bringTogether(folders, () => draw(3) > 0);
  }
  for (let step = 0; step < 40; step += 1) {
    const index = draw(phones.length);
    const [phone, folder] = [phones[index], folders[index]];
    if (!phone || !folder) {
      continue;
    }
    phone.clock.advance(60_000);
    // 0 loses answers, 1 kills the phone, 2 may fail one call, and 3 to 5 leave the step
    // undisturbed.
    const trouble = draw(6);
    let callsLeft = trouble === 2 ? draw(12) : Number.POSITIVE_INFINITY;
    folder.losesAnswer = trouble === 0;
    folder.fail = () => {
      // With 3 calls left the third one fails and later ones go through again. Starting from 0,
      // the count is -1 at the first call and none fails. Infinity never gets down to 0.
      callsLeft -= 1;
      return callsLeft === 0 ? new CloudStoreException('offline', 'no connection') : null;
    };
    // Without a kill this promise never settles, so the sync alone ends the race.
    const killed = trouble === 1 ? phone.killAfter(draw(60)) : new Promise(() => {});
    // Not each change is possible at each moment.
    const changed = change(phone).catch(() => {});
    // The sync starts after the change has ended, even one that was refused. Unless the phone is
    // killed first, a sync that rejects fails the whole run.
    await Promise.race([changed.then(() => phone.service.sync('manual')), killed]);
    if (trouble === 1) {
      phone.restart();
    }
    folder.fail = () => null;
    if (draw(3) === 0) {
      await bringTogether(folders, () => draw(3) > 0);
    }
  }
  // Each phone gets four more syncs, with an exchange before each, so that late changes can reach
  // the others.
  for (let round = 0; round < 4; round += 1) {
    for (const phone of phones) {
      await bringTogether(folders);
      await phone.service.sync('manual');
    }
  }

  const [account] = folders;
  const plan = await phones[0]?.service.planRestore();
  if (!account || !plan) {
    return ['no phone'];
  }
  const active = new Set(plan.seeds.flatMap(({ archived, fingerprint }) => (archived ? [] : fingerprint)));
  const removed = removedWalletsOf(plan.payload);
  const phrases = await phrasesIn(account);
  const wrong = [...removed].filter((id) => phrases.has(id)).map((id) => `${id} was removed and is there`);
  for (const { app, service } of phones) {
    for (const wallet of (await service.status()).wallets) {
      const { fingerprint, state } = wallet.coverage;
      // A removed wallet must be known as removed by the user. Any other must be published and
      // also be active in the restore plan of the first phone.
      const isRight = removed.has(fingerprint ?? '')
        ? wallet.isRemovedByUser
        : state === 'published' && active.has(fingerprint ?? '');
      if (!isRight) {
        wrong.push(`${wallet.walletId} is called ${state} by ${(await app.states.read()).devicePseudonym}`);
      }
    }
  }
  return wrong;
}

test.each([1, 5, 19, 29])(
  'whatever happens to phones and cloud, each wallet is in the backup or was taken out of it for good (%i)',
  async (seed) => {
    expect(await play(seed)).toEqual([]);
  },
);

test('a swap stays with its wallet when that is deleted, and comes back from the backup', async () => {
  const account = new FolderOfPhone(new Set());
  const newPhone = (name: string) => {
    const history = new SwapHistoryStore(new FakePreferences());
    // `phone` is declared on the next line: this works as long as the lookup isn't called before
    // then.
    const swaps = new SwapsCollector(history, { byId: (id) => phone.app.registry.byId(id) });
    const phone: BackupPhone = newBackupPhone(account, name, { stores: [swaps] });
    return { phone, walletsOfSwaps: () => history.readAll().map(({ walletId }) => walletId), history };
  };
  const first = newPhone('first');
  const { service } = first.phone;
  await first.phone.addWallet(seedRecord('<zano>'));
  await first.phone.addWallet(seedRecord('<ethereum>'), 'before');
  await service.enable();
  await first.history.upsert(sampleSwap({ walletId: 'before' }));
  await first.phone.app.registry.remove('before');
  await keepSwapsOf('before', first.history, first.phone.app.coverage);
  await service.sync('manual');

  const second = newPhone('second');
  await second.phone.addWallet(seedRecord('<ethereum>'), 'elsewhere');
  await second.phone.service.enable();
  // The swap was stored under `before`, while this phone holds the same phrase as `elsewhere`:
  // swaps follow the phrase, not the id that one phone uses.
  expect(second.walletsOfSwaps()).toEqual(['elsewhere']);
  await first.phone.addWallet(seedRecord('<ethereum>'), 'again');
  await service.sync('manual');
  // One entry, so the swap has come back under the new id and wasn't doubled.
  expect(first.walletsOfSwaps()).toEqual(['again']);
});
