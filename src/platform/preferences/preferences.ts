/**
 * Key-value settings. They are loaded whole before anything else starts, so reads are synchronous.
 * A write is visible to reads at once; its promise resolves when the value is durable on disk.
 * Writes reach the disk in the order in which they were made. When the disk refuses one, its promise rejects;
 * reads still show the new value, and the next write that succeeds makes it durable too.
 */
export interface Preferences {
  containsKey(key: string): boolean;
  getKeys(): Set<string>;
  /** Each typed read answers null for a key that is absent or holds another kind of value. */
  getBool(key: string): boolean | null;
  getInt(key: string): number | null;
  getDouble(key: string): number | null;
  getString(key: string): string | null;
  getStringList(key: string): string[] | null;
  setBool(key: string, value: boolean): Promise<void>;
  setInt(key: string, value: number): Promise<void>;
  setDouble(key: string, value: number): Promise<void>;
  setString(key: string, value: string): Promise<void>;
  setStringList(key: string, value: readonly string[]): Promise<void>;
  remove(key: string): Promise<void>;
}
