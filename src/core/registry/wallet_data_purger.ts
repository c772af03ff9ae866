import type { Preferences } from '#/platform/preferences/preferences';
import type { AppDatabase } from '../database/app_database';
import { AppLogger } from '../utils/logger';

/** What the app keeps for one wallet: each is followed by the wallet's id. */
const walletKeyPrefixes = [
  'wallet_snapshot_balances_',
  'wallet_snapshot_transfers_',
  'wallet_snapshot_pending_clock_',
  'wallet_snapshot_synced_at_',
  'alias_banner_dismissed_',
  'asset_order_',
  'backup_prompt_last_shown_',
  'backup_prompt_shown_',
  'backup_reminder_snoozed_until_',
  'shield_nudge_snoozed_until_',
  'owned_alias_',
  'alias_pending_registration_',
  'shared_notes_enabled_',
  'shared_notes_author_',
  'shared_notes_device_',
  'shared_notes_cursor_',
] as const;

type Purge = (walletId: string) => Promise<void>;

/** Removes what the app stored about a wallet that is being deleted. */
export class WalletDataPurger {
  readonly #preferences: Preferences;
  readonly #database: AppDatabase;
  readonly #extraPurges: readonly Purge[];

  constructor(preferences: Preferences, database: AppDatabase, extraPurges: readonly Purge[] = []) {
    this.#preferences = preferences;
    this.#database = database;
    this.#extraPurges = extraPurges;
  }

  /** Never fails: what can't be removed is logged and left. */
  async purge(walletId: string): Promise<void> {
    // All begin at once: after a wait the preferences may be those of another profile.
    await Promise.all(
      walletKeyPrefixes
        .map((prefix) => prefix + walletId)
        .map((key) => attempt(`could not clear "${key}"`, () => this.#preferences.remove(key))),
    );
    await attempt(`could not clear db rows for "${walletId}"`, () =>
      this.#database.deleteWalletRows(walletId),
    );
    for (const purge of this.#extraPurges) {
      await attempt(`an extra purge failed for "${walletId}"`, () => purge(walletId));
    }
    AppLogger.i(`WalletDataPurger: cleared local data for "${walletId}".`);
  }
}

async function attempt(problem: string, step: () => Promise<void>): Promise<void> {
  try {
    await step();
  } catch (error) {
    AppLogger.w(`WalletDataPurger: ${problem} (${error})`);
  }
}
