import { ChangeNotifier } from '#/toolkit/change_notifier';
import type { Preferences } from './preferences';
import type { PreferenceEntry } from './preferences_host';

/**
 * The typed reads and writes over values held in memory; what a device adds is the place to keep them. A
 * value that could not be kept stays visible, because the app already goes by it.
 */
export abstract class MemoryPreferences extends ChangeNotifier implements Preferences {
  readonly #entries: Map<string, PreferenceEntry>;

  protected constructor(entries: Iterable<readonly [string, PreferenceEntry]>) {
    super();
    this.#entries = new Map(entries);
  }

  /** Makes the change durable. A null entry removes the key. */
  protected abstract keep(key: string, entry: PreferenceEntry | null): Promise<void>;

  containsKey(key: string): boolean {
    return this.#entries.has(key);
  }

  getKeys(): Set<string> {
    return new Set(this.#entries.keys());
  }

  getBool(key: string): boolean | null {
    const entry = this.#entries.get(key);
    return entry?.kind === 'bool' ? entry.value : null;
  }

  getInt(key: string): number | null {
    const entry = this.#entries.get(key);
    return entry?.kind === 'int' ? entry.value : null;
  }

  getDouble(key: string): number | null {
    const entry = this.#entries.get(key);
    return entry?.kind === 'double' ? entry.value : null;
  }

  getString(key: string): string | null {
    const entry = this.#entries.get(key);
    return entry?.kind === 'string' ? entry.value : null;
  }

  getStringList(key: string): string[] | null {
    const entry = this.#entries.get(key);
    return entry?.kind === 'stringList' ? [...entry.value] : null;
  }

  setBool(key: string, value: boolean): Promise<void> {
    return this.#set(key, { kind: 'bool', value });
  }

  async setInt(key: string, value: number): Promise<void> {
    if (!Number.isSafeInteger(value)) {
      throw new RangeError(`The preference "${key}" takes an integer, not ${value}.`);
    }
    return this.#set(key, { kind: 'int', value });
  }

  async setDouble(key: string, value: number): Promise<void> {
    if (!Number.isFinite(value)) {
      throw new RangeError(`The preference "${key}" takes a finite number, not ${value}.`);
    }
    return this.#set(key, { kind: 'double', value });
  }

  setString(key: string, value: string): Promise<void> {
    return this.#set(key, { kind: 'string', value });
  }

  setStringList(key: string, value: readonly string[]): Promise<void> {
    return this.#set(key, { kind: 'stringList', value: [...value] });
  }

  remove(key: string): Promise<void> {
    this.#entries.delete(key);
    return this.#keepAndTell(key, null);
  }

  #set(key: string, entry: PreferenceEntry): Promise<void> {
    this.#entries.set(key, entry);
    return this.#keepAndTell(key, entry);
  }

  /** In this order: a listener may write, too. */
  #keepAndTell(key: string, entry: PreferenceEntry | null): Promise<void> {
    const kept = this.keep(key, entry);
    this.notifyListeners();
    return kept;
  }
}
