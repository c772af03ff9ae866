/*
 * Carries the alias names of each wallet between their store and a backup section. The base class
 * works with wallet identities and leaves four questions to this one: what a wallet has, whether a
 * record still matters here, and how to write or empty the list. The store goes by the wallet's id
 * on this device.
 */
import { chainCapabilities } from '#/config/chain_capabilities';
import type { OwnedAliases } from '../../aliases/owned_aliases';
import type { JsonObject } from '../../utils/json_object';
import type { LiveRecord } from '../format/records/record_set';
import { aliasesSection } from '../format/sections/wallet_setting_sections';
import type { WalletIdentity } from '../seeds/wallet_identity_map';
import type { PresentWallets } from './present_wallets';
import { textsIn } from './texts_in';
import { WalletSettingsCollector } from './wallet_settings_collector';

/** The names that each wallet owns. What this device knows of them is newer than any backup: it asks the chain. */
export class AliasesCollector extends WalletSettingsCollector {
  readonly codec = aliasesSection;
  readonly #aliases: OwnedAliases;

  constructor(aliases: OwnedAliases, wallets: PresentWallets) {
    super(wallets);
    this.#aliases = aliases;
  }

  protected settingsOf({ coin, localId }: WalletIdentity): JsonObject | null {
    // A coin without aliases counts as having none, whatever the store has.
    const aliases = chainCapabilities[coin].aliases ? this.#aliases.of(localId) : [];
    return aliases.length > 0 ? { aliases } : null;
  }

  /**
   * The record itself isn't looked at: with 'alice' held here, a record that says 'bob' counts as
   * settled too.
   */
  protected override isSettled(_: LiveRecord, held: JsonObject | null): boolean {
    return held !== null;
  }

  protected store(walletId: string, { aliases }: JsonObject): Promise<void> {
    return this.#aliases.write(walletId, textsIn(aliases));
  }

  /**
   * An empty list is what settingsOf turns into null, so the wallet has no record afterwards.
   */
  protected clear(walletId: string): Promise<void> {
    return this.#aliases.write(walletId, []);
  }
}
