import { beforeEach, expect, test } from 'vitest';
import { seedRecord } from '../format/testing/seed_texts';
import { SyncPublished, SyncUpToDate } from './sync_outcome';
import { FakeCloudAccount } from './testing/fake_cloud_account';
import { type BackupPhone, newBackupPhone } from './testing/new_backup_phone';

const ethereum = seedRecord('<ethereum>');
const zano = seedRecord('<zano>');

let account: FakeCloudAccount;
let one: BackupPhone;
let two: BackupPhone;

beforeEach(async () => {
  account = new FakeCloudAccount();
  one = newBackupPhone(account, 'one');
  two = newBackupPhone(account, 'two');
  await one.addWallet(ethereum);
  one.write('anna', 'Anna');
  expect((await one.service.enable()).outcome).toEqual(new SyncPublished());
});

test('a second phone has what the first one has, and both see what the other changes', async () => {
  await two.addWallet(zano);
  await two.service.enable();
  expect(two.names).toEqual({ anna: 'Anna' });
  two.write('anna', 'Anna B.');
  expect(await two.service.sync('periodic')).toEqual(new SyncPublished());
  expect(await one.service.sync('periodic')).toEqual(new SyncPublished());
  expect(one.names).toEqual({ anna: 'Anna B.' });
  one.contacts.delete('anna');
  await one.service.sync('periodic');
  await two.service.sync('periodic');
  expect(two.names).toEqual({});
  expect(await one.service.sync('periodic')).toEqual(new SyncUpToDate());
  expect(await two.service.sync('manual')).toEqual(new SyncUpToDate());
  expect(
    (await one.service.verify()).wallets.map(({ coinName, onThisDevice }) => [coinName, onThisDevice]),
  ).toEqual(
    expect.arrayContaining([
      ['ethereum', true],
      ['zano', false],
    ]),
  );
});
