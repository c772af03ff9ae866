/*
 * Checks `DirectDepositStore` against preferences held by a fake, made afresh for every test. The
 * cases follow an entry through saving, switching off and removal, then cover what a save merges
 * from the entry before it, how backup entries differ, which defaults fill gaps, and what happens
 * when the stored text is unreadable.
 */
import { beforeEach, expect, test } from 'vitest';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { lostStoresKey } from '../storage/note_lost_store';
import { DepositAddress, DirectDepositAccount, DirectDepositFee } from './direct_deposit_account';
import { DirectDepositAsset } from './direct_deposit_asset';
import { DirectDepositStore } from './direct_deposit_store';

const { bch, btc, eth } = DirectDepositAsset;
/**
 * BTC stands before BCH, as in `DirectDepositAsset.values`; reads return that order, so whole
 * accounts can be compared.
 */
const account = new DirectDepositAccount({
  userId: 'u',
  addresses: [
    new DepositAddress({ asset: btc, address: 'bc1' }),
    new DepositAddress({ asset: bch, address: 'q' }),
  ],
  fee: new DirectDepositFee({ basePercent: 1, markupBps: 50, floorUsd: 2.5 }),
  minSwapUsd: 20,
});

let preferences: FakePreferences;
let store: DirectDepositStore;
beforeEach(() => {
  preferences = new FakePreferences();
  store = new DirectDepositStore(preferences);
});

test('an account comes back, and stays when it is turned off', async () => {
  // Switching on an unknown address writes nothing, hence the empty object below.
  await store.setEnabled('Zx', true);
  expect(store.stored).toEqual({});
  await store.saveAccount('Zx', account);
  expect([store.isEnabled('Zx'), store.readAccount('Zx')]).toEqual([true, account]);
  await store.setEnabled('Zx', false);
  expect([store.isEnabled('Zx'), store.readAccount('Zx')]).toEqual([false, account]);
  expect(store.readAccount('Zy')).toBeNull();
  await store.removeEntry('Zx');
  expect(store.readAccount('Zx')).toBeNull();
});

test('what a new answer leaves out stays as it was', async () => {
  await store.saveAccount('Zx', account);
  await store.setEnabled('Zx', false);
  // The empty user id and address list fall back to the stored ones, the minimum of 7 is taken
  // over, and saving turns the entry on again.
  await store.saveAccount('Zx', account.copyWith({ userId: '', addresses: [], minSwapUsd: 7 }));
  expect([store.isEnabled('Zx'), store.readAccount('Zx')]).toEqual([
    true,
    account.copyWith({ minSwapUsd: 7 }),
  ]);
  // A list that isn't empty replaces the old one entirely: BTC and BCH are gone, not merged with
  // ETH.
  const addresses = [new DepositAddress({ asset: eth, address: '0x' })];
  await store.saveAccount('Zx', account.copyWith({ addresses }));
  expect(store.readAccount('Zx')?.addresses).toEqual(addresses);
});

test('coins go to no address that only a backup knows', async () => {
  await store.writeRawEntry('Zx', {
    enabled: false,
    isFromBackup: true,
    userId: 'u',
    addresses: { BTC: 'bc1' },
  });
  // The same empty fields as in the test above, but `isFromBackup` keeps the store from falling
  // back to the entry's values.
  await store.saveAccount('Zx', account.copyWith({ userId: '', addresses: [] }));
  expect(store.readAccount('Zx')).toMatchObject({ userId: '', addresses: [] });
});

test('gaps have their usual figures, and addresses their order', async () => {
  // DOGE is no known asset and ETH has an empty text, so both drop out; BCH and BTC change places.
  await store.writeRawEntry('Zx', { addresses: { BCH: 'q', DOGE: 'D', ETH: '', BTC: 'bc1' } });
  expect(store.readAccount('Zx')).toEqual(
    new DirectDepositAccount({
      userId: '',
      addresses: account.addresses,
      fee: DirectDepositFee.usual,
      minSwapUsd: 5,
    }),
  );
});

// The first text isn't valid JSON; the second parses but isn't an object.
test.each(['{"Zx"', '[]'])('accounts that can’t be read (%s) begin anew, and count as lost', async (text) => {
  await preferences.setString('tw_dozov_dd_v1', text);
  expect(store.readAccount('Zx')).toBeNull();
  expect(() => store.stored).toThrow();
  await store.saveAccount('Zx', account);
  expect(store.readAccount('Zx')).toEqual(account);
  // The loss is noted by the save, when the unreadable text is overwritten.
  expect(preferences.getStringList(lostStoresKey)).toEqual(['preferences']);
});
