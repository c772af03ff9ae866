import { chainCapabilities } from '#/config/chain_capabilities';
import { normalizeAlias } from '../address/alias_format';
import { ProfileId } from '../profile/profile_id';
import type { ProfilePreferences } from '../profile/profile_preferences';
import type { WalletRecord } from '../registry/wallet_record';
import type { WalletRegistry } from '../registry/wallet_registry';
import { OwnedAliases } from './owned_aliases';

/**
 * On a device with decoys no wallet is called after an alias. Everybody can look up whose alias it is, so a decoy with
 * that name would lead to the real wallet; and if only the real one had it, the lock screen would tell them apart.
 */
export async function hideAliasNames(
  preferences: ProfilePreferences,
  registryOf: (id: ProfileId) => WalletRegistry,
): Promise<void> {
  const { decoys } = preferences;
  if (decoys.length === 0) {
    return;
  }
  const profiles = [ProfileId.real, ...decoys];
  const aliases = new Set(profiles.flatMap((id) => new OwnedAliases(preferences.view(id)).all));
  /** What had the same name has the same one again. */
  const renamed = new Map<string, string>();
  for (const id of profiles) {
    const named = registryOf(id).all.filter((wallet) => isNamedAfterAlias(wallet, aliases));
    for (const { displayName, id: walletId } of named) {
      const registry = registryOf(id);
      const reset = registry.resetName(walletId, renamed.get(displayName));
      renamed.set(displayName, registry.byId(walletId)?.displayName ?? displayName);
      await reset;
    }
  }
}

/** For decoys from a time when they were called after an alias. Those that are made today never are. */
export async function hideOldAliasNames(
  preferences: ProfilePreferences,
  registryOf: (id: ProfileId) => WalletRegistry,
): Promise<void> {
  const profiles = preferences.decoys.map((id) => preferences.view(id));
  const old = profiles.filter((profile) => !profile.getBool('alias_names_hidden_v1'));
  if (old.length > 0) {
    await hideAliasNames(preferences, registryOf);
    await Promise.all(old.map((profile) => profile.setBool('alias_names_hidden_v1', true)));
  }
}

/** Names from an alias can count as the user's own: see `backfillUserNamedRecords`. */
function isNamedAfterAlias(
  { coin, displayName, nameSetByUser }: WalletRecord,
  aliases: ReadonlySet<string>,
): boolean {
  return (
    chainCapabilities[coin.name].aliases &&
    ((!nameSetByUser && displayName.startsWith('@')) || aliases.has(normalizeAlias(displayName)))
  );
}
