import type { Listenable } from '#/toolkit/change_notifier';

/**
 * Key-value settings. They are loaded whole before anything else starts, so reads are synchronous.
 * A write is visible to reads at once; its promise resolves when the value is durable on disk.
 * Writes reach the disk in the order in which they were made. When the disk refuses one, its promise rejects;
 * reads still show the new value, and the next write that succeeds makes it durable too.
 * Listeners hear of every write, when reads show it.
 */
export interface Preferences<Key extends string = string> extends Listenable {
  containsKey(key: Key): boolean;
  getKeys(): Set<string>;
  /** Each typed read answers null for a key that is absent or holds another kind of value. */
  getBool(key: Key): boolean | null;
  getInt(key: Key): number | null;
  getDouble(key: Key): number | null;
  getString(key: Key): string | null;
  getStringList(key: Key): string[] | null;
  setBool(key: Key, value: boolean): Promise<void>;
  setInt(key: Key, value: number): Promise<void>;
  setDouble(key: Key, value: number): Promise<void>;
  setString(key: Key, value: string): Promise<void>;
  setStringList(key: Key, value: readonly string[]): Promise<void>;
  remove(key: Key): Promise<void>;
}
