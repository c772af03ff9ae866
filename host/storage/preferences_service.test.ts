/*
 * Holds the host's preferences and their fake to the same tests, so that other tests can rely on
 * the fake behaving alike. The host runs on a real data folder, and a restart shows what has
 * become durable, as opposed to what is only in memory. The tests after the shared ones concern
 * the host alone: how it joins writes into saves, what it does with damaged files and which values
 * it refuses.
 */
import { mkdir, readFile, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { HostPreferences } from '#/platform/preferences/host_preferences';
import type { Preferences } from '#/platform/preferences/preferences';
import type { PreferenceEntry } from '#/platform/preferences/preferences_host';
import type { HostServiceTable } from '../services/host_service';
import { type LocalHost, startLocalHost } from '../testing/local_host';
import { EntryFile } from './entry_file';
import { createPreferencesService } from './preferences_service';

let host: LocalHost;

beforeEach(async () => {
  host = await startLocalHost(
    (environment) => ({ preferences: createPreferencesService(environment) }) as HostServiceTable,
  );
});
afterEach(() => host.stop());

const load = async () => HostPreferences.load(await host.connect());

async function restart(): Promise<HostPreferences> {
  await host.restart();
  return load();
}

/** One kind of preferences with its ways to break the disk and to start the app again. */
interface Subject {
  readonly preferences: Preferences;
  breakDisk(broken: boolean): Promise<void>;
  restart(): Promise<Preferences>;
}

async function openHost(): Promise<Subject> {
  // A folder that has the name of the save's temporary file makes the save fail with EISDIR.
  const obstacle = join(host.dataFolder, 'preferences.entries.tmp');
  return {
    preferences: await load(),
    async breakDisk(broken) {
      await (broken ? mkdir(obstacle) : rm(obstacle, { recursive: true }));
    },
    restart,
  };
}

async function openFake(): Promise<Subject> {
  const preferences = new FakePreferences();
  return {
    preferences,
    async breakDisk(broken) {
      preferences.fail = () => (broken ? new Error('EISDIR') : null);
    },
    // The new fake gets only what the old one had saved, as a restarted host has only its files.
    restart: async () => new FakePreferences(preferences.saved),
  };
}

describe.each([
  ['the host', openHost],
  ['the fake', openFake],
])('preferences of %s', (_, open) => {
  it('keep each kind of value apart, over a restart too', async () => {
    const subject = await open();
    const { preferences } = subject;
    const list = ['b', 'a\n'];
    // None is awaited yet, so the calls overlap. False and the empty string must not pass for
    // absent, 2 ** 53 - 1 is the largest safe integer, and '__proto__' would get lost in a plain
    // object used as a map.
    const writes = [
      preferences.setBool('bool', false),
      preferences.setInt('int', 2 ** 53 - 1),
      preferences.setDouble('double', 2),
      preferences.setString('string', ''),
      preferences.setStringList('list', list),
      preferences.setString('__proto__', 'x'),
      preferences.setString('removed', 'x'),
      preferences.remove('removed'),
    ];
    // The list belongs to the caller, who may go on changing it; what was handed over before must
    // stay as it was.
    list.push('later');
    // The first view answers from the page's memory, the second from what was saved.
    for (const view of [preferences, await Promise.all(writes).then(subject.restart)]) {
      expect(view.getKeys()).toEqual(new Set(['bool', 'int', 'double', 'string', 'list', '__proto__']));
      expect([view.getBool('bool'), view.getInt('int'), view.getDouble('double')]).toEqual([
        false,
        2 ** 53 - 1,
        2,
      ]);
      expect([view.getString('string'), view.getStringList('list')]).toEqual(['', ['b', 'a\n']]);
      // A value asked for as another kind is null, even the double 2, which would do as an int.
      expect([view.getInt('double'), view.getDouble('int'), view.getString('bool')]).toEqual([
        null,
        null,
        null,
      ]);
      expect([view.containsKey('removed'), view.getBool('removed')]).toEqual([false, null]);
    }
    await expect(preferences.setInt('int', 1.5)).rejects.toThrow(RangeError);
    await expect(preferences.setDouble('double', Number.NaN)).rejects.toThrow(RangeError);
    expect(preferences.getInt('int')).toBe(2 ** 53 - 1);
  });

  it('report a failed write, and make up for it with the next', async () => {
    const subject = await open();
    await subject.preferences.setInt('a', 1);
    await subject.breakDisk(true);
    await expect(subject.preferences.setInt('a', 2)).rejects.toThrow('EISDIR');
    // The page keeps the new value although its save failed.
    expect(subject.preferences.getInt('a')).toBe(2);
    await subject.breakDisk(false);
    // Each save writes all entries, so the one for 'b' brings a = 2 to the disk as well.
    await subject.preferences.setInt('b', 1);
    expect((await subject.restart()).getInt('a')).toBe(2);
  });
});

it('combines a burst of writes into few saves, and the next page sees all of them', async () => {
  const preferences = await load();
  // The host's own instance is out of reach here, so the spy sits on the prototype; the real save
  // still runs.
  const save = vi.spyOn(EntryFile.prototype, 'save');
  const writes = Array.from({ length: 500 }, (_, count) => preferences.setInt('count', count));
  await Promise.all(writes);
  // Writes that arrive while a save runs share the next one. How many saves that makes depends on
  // timing, hence a bound and no exact number.
  expect(save.mock.calls.length).toBeLessThan(20);
  save.mockRestore();
  // Not awaited on purpose: a page that loads right after must see 500 all the same. The catch
  // keeps a failure from ending as an unhandled rejection.
  preferences.setInt('count', 500).catch(() => {});
  expect((await load()).getInt('count')).toBe(500);
  expect((await restart()).getInt('count')).toBe(500);
});

it('sets damaged files aside, whole, and begins anew', async () => {
  await (await load()).setString('wallet_registry_v1', '[]');
  await host.restart();
  const files = ['preferences.entries', 'preferences.entries.copy'].map((name) =>
    join(host.dataFolder, name),
  );
  // Both files get the same torn beginning, so that neither can make up for the other.
  const damaged = (await readFile(files[0] ?? '')).subarray(0, 20);
  for (const path of files) {
    await writeFile(path, damaged);
  }
  const preferences = await restart();
  expect(preferences.getKeys()).toEqual(new Set());
  await preferences.setInt('a', 1);
  expect((await restart()).getInt('a')).toBe(1);
  // Still there after a new save, byte for byte.
  for (const path of files) {
    expect(await readFile(`${path}.damaged`)).toEqual(damaged);
  }
});

it('refuses a value that would keep all others from being saved', async () => {
  const { services } = await host.connect();
  // Number.isFinite(5n) is false, so the entry is refused before it gets into the map, where each
  // later save would meet it.
  const entry = { kind: 'int', value: 5n } as unknown as PreferenceEntry;
  await expect(services.preferences.write('a', entry)).rejects.toThrow(TypeError);
  await services.preferences.write('b', { kind: 'int', value: 5 });
  expect((await restart()).getKeys()).toEqual(new Set(['b']));
});
