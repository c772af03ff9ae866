/*
 * Follows the region check across several starts of the app. The hidden flag is static in
 * `StoreRegion`, so a start is imitated by importing the modules afresh, while one
 * `FakePreferences` object handed from start to start plays the part of stored settings.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FakePreferences } from '#/platform/preferences/fake_preferences';

const lines: string[] = [];

/** The modules as a new start of the app has them. */
async function startApp() {
  // Otherwise the imports below would give the cached modules, with the flag as the former start
  // left it.
  vi.resetModules();
  // Imported after the reset too, so that `init` reaches the same logger instance that the modules
  // below write to.
  const { AppLogger } = await import('#/core/utils/logger');
  AppLogger.init(({ message }) => lines.push(message));
  return {
    ...(await import('./store_region')),
    ...(await import('./load_region_policy')),
    ...(await import('./feature_flags')),
  };
}

beforeEach(() => void lines.splice(0));
afterEach(() => vi.resetModules());

test('exchange features are offered on a new install', async () => {
  const { loadRegionPolicy, FeatureFlags } = await startApp();
  await loadRegionPolicy(new FakePreferences());
  expect(FeatureFlags.enableSwap).toBe(true);
  expect(lines).toEqual(['Region check: exchange features offered (no App Store account on this platform)']);
});

test('the UK preview hides them from the next start to the one after it is off', async () => {
  const preferences = new FakePreferences();
  const first = await startApp();
  await first.loadRegionPolicy(preferences);
  await first.StoreRegion.setUkPreview(preferences, true);
  // The switch only writes the preference; the flag was settled by the load before it.
  expect(first.FeatureFlags.enableSwap).toBe(true);

  const second = await startApp();
  await second.loadRegionPolicy(preferences);
  await second.StoreRegion.setUkPreview(preferences, false);
  await second.loadRegionPolicy(preferences);
  // Still hidden although the check ran again with the preference gone: `load` can set the flag
  // but doesn't clear it.
  expect(second.FeatureFlags.enableSwapDApps).toBe(false);
  expect(lines).toContain('Region check: exchange features hidden (UK preview switch)');
  // Switching off removes the key instead of storing false.
  expect(preferences.saved).toEqual(new Map());

  const third = await startApp();
  await third.loadRegionPolicy(preferences);
  expect(third.FeatureFlags.enableSwap).toBe(true);
});

test('a failing check leaves everything as it was', async () => {
  const { loadRegionPolicy, FeatureFlags } = await startApp();
  const preferences = new FakePreferences();
  // `load` is async, so this error becomes a rejection, which `loadRegionPolicy` catches before
  // the flag is touched.
  preferences.getBool = () => {
    throw new Error('gone');
  };
  await loadRegionPolicy(preferences);
  expect(FeatureFlags.enableSwap).toBe(true);
  expect(lines).toEqual(['Region check failed, exchange features unchanged: Error: gone']);
});
