import { chainCapabilities } from '#/config/chain_capabilities';
import { normalizeAlias } from '../address/alias_format';
import { innermostProfile } from '../profile/innermost_profile';
import { ProfileId } from '../profile/profile_id';
import type { ProfileIndexStore } from '../profile/profile_index_store';
import type { ProfilePreferences } from '../profile/profile_preferences';
import type { WalletRecord } from '../registry/wallet_record';
import type { WalletRegistry } from '../registry/wallet_registry';
import { OwnedAliases } from './owned_aliases';

interface Profiles {
  readonly indexStore: Pick<ProfileIndexStore, 'read'>;
  readonly preferences: ProfilePreferences;
  readonly registryOf: (id: ProfileId) => WalletRegistry;
}

/**
 * Where there are decoys no wallet is called after an alias. Everybody can look up whose alias it is, so a decoy with that
 * name would lead to the real wallet; and if only the real one had it, the lock screen would tell them apart. A profile
 * without decoys keeps what was claimed there, as every phone does: it mustn't look as if it had something to hide.
 */
export async function hideAliasNames({ indexStore, preferences, registryOf }: Profiles): Promise<void> {
  const { decoys } = preferences;
  if (decoys.length === 0) {
    return;
  }
  const claimed = new OwnedAliases(preferences.view(await innermostProfile(indexStore, preferences)));
  const profiles = [ProfileId.real, ...decoys];
  const aliases = new Set(profiles.flatMap((id) => new OwnedAliases(preferences.view(id)).all));
  /** What had the same name has the same one again. */
  const renamed = new Map<string, string>();
  for (const id of profiles) {
    const named = registryOf(id).all.filter(
      (wallet) =>
        isNamedAfterAlias(wallet, aliases) &&
        !claimed.of(wallet.id).includes(normalizeAlias(wallet.displayName)),
    );
    for (const { displayName, id: walletId } of named) {
      const registry = registryOf(id);
      const reset = registry.resetName(walletId, renamed.get(displayName));
      renamed.set(displayName, registry.byId(walletId)?.displayName ?? displayName);
      await reset;
    }
  }
}

/** For decoys from a time when they were called after an alias. Those that are made today never are. */
export async function hideOldAliasNames(parts: Profiles): Promise<void> {
  const { preferences } = parts;
  const profiles = preferences.decoys.map((id) => preferences.view(id));
  const old = profiles.filter((profile) => !profile.getBool('alias_names_hidden_v1'));
  if (old.length > 0) {
    await hideAliasNames(parts);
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
