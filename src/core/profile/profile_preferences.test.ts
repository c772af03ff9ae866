/*
 * Checks how one store serves several profiles: the real one under plain keys, each decoy under a
 * prefix made from its id, and device keys shared by all. `live` asks for the profile at every
 * access, while `view` stays with one id, and the tests switch `profile.id` between calls to show
 * the difference. The last test covers what a decoy inherits from the real profile.
 */
import { expect, test } from 'vitest';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import type { Preferences } from '#/platform/preferences/preferences';
import { ActiveProfile } from './active_profile';
import { keepWhatOldDecoysShared } from './inherit_preferences';
import { ProfilePreferences } from './profile_preferences';

const decoy = '0123456789ab';
const otherDecoy = 'ba9876543210';

function setUp() {
  const store = new FakePreferences();
  const profile = new ActiveProfile();
  // The id is passed as a function, so assigning `profile.id` redirects `live` without a new
  // instance.
  const live = new ProfilePreferences(store, () => profile.id);
  return { store, profile, live };
}

test('the view follows the loaded profile; what the device shares is the same for all', async () => {
  const { store, profile, live } = setUp();
  await live.setString('wallet_registry_v1', 'real wallets');
  await live.setString('locale', 'de');
  await live.setBool('haptics_enabled', true);

  profile.id = decoy;
  expect(live.getString('wallet_registry_v1')).toBeNull();
  expect(live.containsKey('wallet_registry_v1')).toBe(false);
  await live.setString('wallet_registry_v1', 'decoy wallets');
  await live.setStringList('disabled_asset_ids', ['a']);
  // Written while the decoy is loaded, but a device key gets no prefix: this replaces "de" for the
  // real profile too.
  await live.setString('locale', 'fr');
  expect(live.getKeys()).toEqual(
    new Set(['wallet_registry_v1', 'disabled_asset_ids', 'locale', 'haptics_enabled']),
  );

  profile.id = 'real';
  expect(live.getString('wallet_registry_v1')).toBe('real wallets');
  expect(live.getStringList('disabled_asset_ids')).toBeNull();
  expect(live.getString('locale')).toBe('fr');
  expect(live.getKeys()).toEqual(new Set(['wallet_registry_v1', 'locale', 'haptics_enabled']));
  // Installed apps hold their data under these names.
  expect(store.getKeys()).toEqual(
    new Set([
      'wallet_registry_v1',
      'locale',
      'haptics_enabled',
      `profile.${decoy}.wallet_registry_v1`,
      `profile.${decoy}.disabled_asset_ids`,
    ]),
  );
});

test('a reply that comes after a profile change is written where its work began', async () => {
  const { profile, live } = setUp();
  // Taken before the change, this view is bound to "real", so the later write doesn't land in the
  // decoy.
  const own = live.view(profile.id);
  profile.id = decoy;
  await own.setString('wallet_snapshot_balances_w', 'real balances');
  expect(live.getKeys()).toEqual(new Set());
  expect(live.view('real').getString('wallet_snapshot_balances_w')).toBe('real balances');
});

test('purging a decoy profile leaves the other profiles and the device', async () => {
  const { store, live } = setUp();
  for (const id of ['real', decoy, otherDecoy]) {
    await live.view(id).setInt('backup_prompt_last_any_shown', 1);
    await live.view(id).setString('owned_alias_w', 'alice');
  }
  // Goes through the decoy's view, yet is stored without its prefix, so the purge must leave it.
  await live.view(decoy).setBool('haptics_enabled', false);
  await live.purge(decoy);
  expect(store.getKeys()).toEqual(
    new Set([
      'backup_prompt_last_any_shown',
      'owned_alias_w',
      `profile.${otherDecoy}.backup_prompt_last_any_shown`,
      `profile.${otherDecoy}.owned_alias_w`,
      'haptics_enabled',
    ]),
  );
  // The prefix of the real profile is empty and every key begins with it, so a purge would take
  // the decoys and the device keys as well.
  await expect(live.purge('real')).rejects.toThrow('the real profile is never purged');
  expect(live.getInt('backup_prompt_last_any_shown')).toBe(1);
});

test('a key that nobody listed is refused: nobody would know whose it is', () => {
  const live: Preferences = setUp().live;
  // The last key shows that callers can't pass a prefixed key: "locale" is listed, but the whole
  // key has to match.
  for (const key of ['wallet_registry_v2', 'asset_order', 'profile.0123456789ab.locale']) {
    expect(() => live.getString(key)).toThrow(`The preference "${key}" is missing in stored_keys.ts`);
  }
});

test('a decoy from when all profiles had the same nodes and filters keeps those, and then has its own', async () => {
  const { profile, live } = setUp();
  await live.setString('selected_node_zano', 'own.test:11211');
  await live.setStringList('custom_nodes_zano', ['Home\thttp://own.test:11211']);
  await live.setBool('hide_dust_zano', false);
  profile.id = decoy;
  // One key of its own puts the decoy among `decoys`, which is derived from the stored prefixes.
  await live.setString('active_wallet_id', 'zano_1');
  await keepWhatOldDecoysShared(live);
  expect(live.getString('selected_node_zano')).toBe('own.test:11211');
  expect(live.getStringList('custom_nodes_zano')).toEqual(['Home\thttp://own.test:11211']);

  expect(live.getBool('hide_dust_zano')).toBe(false);

  await live.setBool('hide_dust_zano', true);
  await live.setString('selected_node_zano', 'robber.test:11211');
  // A second run must not put the real profile's values over those that the decoy has chosen
  // since.
  await keepWhatOldDecoysShared(live);
  expect(live.getString('selected_node_zano')).toBe('robber.test:11211');
  expect(live.getBool('hide_dust_zano')).toBe(true);
  expect(live.view('real').getString('selected_node_zano')).toBe('own.test:11211');
  expect(live.view('real').getBool('hide_dust_zano')).toBe(false);
});
