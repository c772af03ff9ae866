/*
 * Runs the visibility rules against fake preferences, where a second service over the same
 * preferences plays the restart. The tests begin with setUp, whose listener gathers the sets it is
 * told, so that what is stored, held and told can be compared. Calls that change something are
 * awaited, because the service writes first and tells its listeners afterwards.
 */
import { expect, test, vi } from 'vitest';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { AssetVisibilityService } from './asset_visibility_service';
import { VerifiedAssets } from './verified_assets';

const { tdUsd, zano, ethereum, tron, solana, usdtOnTron, usdcOnSolana, usdtOnSolana, usdcOnEthereum } =
  VerifiedAssets;
const alwaysOn = [zano, tdUsd, ethereum, tron, solana].map(({ id }) => id);
const defaultOn = [usdtOnTron, usdcOnSolana, usdtOnSolana].map(({ id }) => id);

async function setUp() {
  const preferences = new FakePreferences();
  const service = new AssetVisibilityService(preferences);
  const seen: ReadonlySet<string>[] = [];
  service.watchEnabled().listen((enabled) => seen.push(enabled));
  await Promise.resolve();
  // The constructor has begun its two first-run writes before the spy is set, so only later writes
  // count.
  return { preferences, service, seen, write: vi.spyOn(preferences, 'setStringList') };
}

test('the first start shows the usual assets', async () => {
  const { preferences, service, seen } = await setUp();
  expect(service.enabled).toEqual(new Set([...alwaysOn, ...defaultOn]));
  expect(seen).toEqual([service.enabled]);
  // Only the first-run ids are stored; the other three always-on assets and the default ones are
  // added again at each load.
  expect(preferences.getStringList('enabled_asset_ids')).toEqual([tdUsd.id, zano.id]);
  expect(preferences.getStringList('disabled_asset_ids')).toEqual([]);
});

test('what the user hid stays hidden until the choice is cleared', async () => {
  const { preferences, service, seen } = await setUp();
  await service.setEnabled(usdtOnTron.id, false);
  await service.reconcileWithBalances([usdtOnTron.id, 'new']);
  const restarted = new AssetVisibilityService(preferences);
  expect(restarted.enabled).toEqual(new Set([...alwaysOn, usdcOnSolana.id, usdtOnSolana.id, 'new']));
  expect(restarted.disabled).toEqual(new Set([usdtOnTron.id]));
  // The start, the hiding and the arrival of 'new': the hidden token in the same call added
  // nothing.
  expect(seen).toEqual([expect.any(Set), expect.any(Set), restarted.enabled]);

  await restarted.decide([[usdtOnTron.id, null]]);
  await restarted.decide([['new', null]]);
  expect(restarted.enabled).toEqual(new Set([...alwaysOn, ...defaultOn]));
  expect(restarted.disabled).toEqual(new Set());
});

test('nothing is written or told when nothing changes', async () => {
  const { service, seen, write } = await setUp();
  // decide drops these ids before it compares anything, so neither false nor null reaches the
  // sets.
  for (const id of alwaysOn) {
    await service.setEnabled(id, false);
    await service.decide([[id, null]]);
  }
  await service.decide([[usdtOnTron.id, null]]);
  await service.decide([[usdcOnEthereum.id, null]]);
  await service.reconcileWithBalances([zano.id, usdtOnTron.id]);
  expect([write.mock.calls.length, seen.length]).toEqual([0, 1]);
});

test('another profile has its own selection, which listeners get', async () => {
  const { preferences, service, seen } = await setUp();
  await service.setEnabled('secret', true);
  await preferences.setStringList('enabled_asset_ids', []);
  // Loading drops zano from the hidden ones, as it is always on. The empty enabled list counts as
  // stored, so no first run begins.
  await preferences.setStringList('disabled_asset_ids', [zano.id, ...defaultOn]);
  await service.resetForProfile();
  expect(service.enabled).toEqual(new Set(alwaysOn));
  expect(seen.at(-1)).toEqual(service.enabled);
});
