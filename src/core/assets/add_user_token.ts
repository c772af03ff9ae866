import type { Asset } from './asset';
import type { AssetRegistry } from './asset_registry';
import type { AssetVisibilityService } from './asset_visibility_service';
import type { UserTokenStore } from './user_token_store';
import { verifiedAssets } from './verified_assets';

export interface TokenShelf {
  readonly registry: Pick<AssetRegistry, 'learn'>;
  readonly userTokens: Pick<UserTokenStore, 'add'>;
  readonly visibility: Pick<AssetVisibilityService, 'setEnabled'>;
}

/** The wallet looks after the token from now on, and shows it. */
export async function addUserToken(
  { registry, userTokens, visibility }: TokenShelf,
  token: Asset,
): Promise<void> {
  if (verifiedAssets.some(({ id }) => id === token.id)) {
    return visibility.setEnabled(token.id, true); // The app knows it better than its contract does.
  }
  registry.learn([token]);
  // Both begin at once: after a wait they may be those of another profile.
  await Promise.all([userTokens.add(token), visibility.setEnabled(token.id, true)]);
}
