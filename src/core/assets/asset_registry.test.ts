/*
 * Checks what the registry takes over, what it writes, and how it copes with storage that fails or
 * can't be read. A restart is played by building a second registry on the same preferences, since
 * the constructor loads what is stored.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { AppLogger } from '../utils/logger';
import { Asset } from './asset';
import { AssetRegistry } from './asset_registry';
import { VerifiedAssets, verifiedAssets } from './verified_assets';

const key = 'asset_metadata';
const { zano, tdUsd } = VerifiedAssets;
const token = new Asset({ id: 'ab12', ticker: 'T', name: 'Token', decimals: 6, chain: 'zano' });

// Undoes the capture of log lines that some tests set up.
afterEach(() => AppLogger.init());

function withStored(text?: string) {
  const preferences = new FakePreferences(text === undefined ? [] : [[key, { kind: 'string', value: text }]]);
  return { preferences, registry: new AssetRegistry(preferences) };
}

test('what was learned is known after a restart, and nobody teaches the app what it knows from the start', () => {
  const { preferences, registry } = withStored();
  // `learn` returns before its write is confirmed, and the second registry reads at once, so this
  // relies on the fake preferences taking the value over immediately.
  registry.learn([token, zano.copyWith({ name: 'Zano Coin' }), tdUsd.copyWith({ decimals: 8 })]);

  const restarted = new AssetRegistry(preferences);
  expect(restarted.lookup(token.id)).toEqual(token);
  expect(verifiedAssets.map(({ id }) => restarted.lookup(id))).toEqual(verifiedAssets);
  expect(AssetRegistry.verifiedAsset(zano.id)).toBe(zano);
});

test('only news are written', () => {
  const { preferences, registry } = withStored();
  const write = vi.spyOn(preferences, 'setString');
  // None of the four is worth learning: two have the id of a verified asset, one has no ticker and
  // one no id.
  registry.learn([
    zano.copyWith({ dustAtomic: 0n }),
    zano.copyWith({ decimals: 0, ticker: '?' }),
    token.copyWith({ ticker: '' }),
    token.copyWith({ id: '' }),
  ]);
  expect(write).not.toHaveBeenCalled();
  // Zero decimals are accepted while the asset is unknown. The next call replaces them with 6, and
  // the third brings nothing new, which makes two writes.
  registry.learn([token.copyWith({ decimals: 0 })]);
  registry.learn([token]);
  registry.learn([token]);
  expect(write).toHaveBeenCalledTimes(2);
  expect(registry.lookup(token.id)).toEqual(token);
});

test('a write that fails reaches no caller', async () => {
  const lines: string[] = [];
  AppLogger.init(({ message }) => lines.push(message));
  const { preferences, registry } = withStored();
  // From here on the write fails; `learn` must neither throw nor leave a rejection unhandled.
  preferences.fail = () => new Error('disk full');
  registry.learn([token]);
  // `learn` gives no promise to wait for, so the log is polled until the line appears.
  await vi.waitFor(() =>
    expect(lines).toEqual(['AssetRegistry: could not store metadata: Error: disk full']),
  );
});

test('an asset that can’t be read harms no other', () => {
  const lines: string[] = [];
  AppLogger.init(({ message }) => lines.push(message));
  // The first record lacks a ticker. It is reported and skipped, and the one after it is still
  // read.
  const { registry } = withStored(`[{"id":"cd34"},${JSON.stringify(token)}]`);
  expect(registry.lookup(token.id)).toEqual(token);
  expect(registry.lookup(zano.id)).toEqual(zano);
  expect(lines).toEqual([
    'AssetRegistry: unreadable stored metadata: FormatException: "ticker" is not a text',
  ]);
});

test('another profile knows its own assets only', async () => {
  const { preferences, registry } = withStored(JSON.stringify([token]));
  // Removing the key does not touch the assets already loaded into memory; only `resetForProfile`
  // reads the preferences again and builds a fresh map.
  await preferences.remove(key);
  await registry.resetForProfile();
  expect(registry.lookup(token.id)).toBeNull();
});
