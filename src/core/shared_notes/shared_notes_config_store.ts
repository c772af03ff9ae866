import { bytesToHex } from '@noble/hashes/utils.js';
import { secureRandom } from '../crypto/secure_random';
import { settings } from '../preferences/settings';
import type { AppPreferences } from '../preferences/stored_keys';
import { sanitizeAuthor } from './sanitize_author';

/** Whether the notes of a wallet are shared, under which name, and how far those of the others have been read. */
export class SharedNotesConfigStore {
  readonly #preferences: AppPreferences;

  constructor(preferences: AppPreferences) {
    this.#preferences = preferences;
  }

  isEnabled(walletId: string): boolean {
    return settings.sharesNotes.of(walletId).read(this.#preferences);
  }

  setEnabled(walletId: string, isEnabled: boolean): Promise<void> {
    return settings.sharesNotes.of(walletId).write(this.#preferences, isEnabled);
  }

  /** Empty until one was given. */
  author(walletId: string): string {
    return settings.notesAuthor.of(walletId).read(this.#preferences);
  }

  setAuthor(walletId: string, author: string): Promise<void> {
    return settings.notesAuthor.of(walletId).write(this.#preferences, sanitizeAuthor(author));
  }

  cursor(walletId: string): number {
    return this.#preferences.getInt(`shared_notes_cursor_${walletId}`) ?? 0;
  }

  setCursor(walletId: string, cursor: number): Promise<void> {
    return this.#preferences.setInt(`shared_notes_cursor_${walletId}`, cursor);
  }

  resetCursor(walletId: string): Promise<void> {
    return this.#preferences.remove(`shared_notes_cursor_${walletId}`);
  }

  /** The latest time that a sent edit had, in milliseconds since 1970; 0 before the first. */
  lastSent(walletId: string): number {
    return this.#preferences.getInt(`shared_notes_last_sent_${walletId}`) ?? 0;
  }

  async raiseLastSent(walletId: string, time: number): Promise<void> {
    if (time > this.lastSent(walletId)) {
      await this.#preferences.setInt(`shared_notes_last_sent_${walletId}`, time);
    }
  }

  /** Tells this installation from the others that hold the wallet. Made on the first request. */
  async deviceId(walletId: string): Promise<string> {
    const key = `shared_notes_device_${walletId}` as const;
    const known = this.#preferences.getString(key);
    if (known) {
      return known;
    }
    const made = bytesToHex(secureRandom(8));
    await this.#preferences.setString(key, made);
    return made;
  }
}
