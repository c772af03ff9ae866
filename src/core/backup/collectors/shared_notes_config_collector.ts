/*
 * Moves two settings of a wallet, the switch for sharing notes and the author's name, between the
 * config store and the content of backup records.
 */
import type { SharedNotesConfigStore } from '../../shared_notes/shared_notes_config_store';
import type { JsonObject } from '../../utils/json_object';
import { sharedNotesConfigSection } from '../format/sections/wallet_setting_sections';
import type { WalletIdentity } from '../seeds/wallet_identity_map';
import type { PresentWallets } from './present_wallets';
import { WalletSettingsCollector } from './wallet_settings_collector';

/** Whether the notes of each wallet are shared, and under which name. */
export class SharedNotesConfigCollector extends WalletSettingsCollector {
  readonly codec = sharedNotesConfigSection;
  readonly #config: SharedNotesConfigStore;

  constructor(config: SharedNotesConfigStore, wallets: PresentWallets) {
    super(wallets);
    this.#config = config;
  }

  protected settingsOf({ localId }: WalletIdentity): JsonObject | null {
    const enabled = this.#config.isEnabled(localId);
    const author = this.#config.author(localId);
    // A wallet that is switched off but has an author still yields settings. Null needs both to be
    // at their defaults.
    return enabled || author !== '' ? { enabled, author } : null;
  }

  protected store(walletId: string, { author, enabled }: JsonObject): Promise<unknown> {
    // Rejects as soon as one setter does, though the other may still take effect.
    return Promise.all([
      this.#config.setEnabled(walletId, enabled === true),
      this.#config.setAuthor(walletId, String(author)),
    ]);
  }

  /**
   * Sets exactly the pair for which settingsOf answers null.
   */
  protected clear(walletId: string): Promise<unknown> {
    return this.store(walletId, { enabled: false, author: '' });
  }
}
