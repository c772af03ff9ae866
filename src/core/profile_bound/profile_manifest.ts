import { type ServiceLocator, type Token, token } from '#/toolkit/locator';
import type { ProfileBound } from './profile_bound';

/** The services that a profile change resets, in that order: some of them load through those before them. */
const boundServices = [
  'NodeSelectionService',
  'WalletRegistry',
  'AppDatabase',
  'ActiveWalletStore',
  'PendingSendTarget',
  'WalletAddressCacher',
  'AssetRegistry',
  'UserTokenStore',
  'AssetVisibilityService',
  'ContactsLocalDataSource',
  'ContactsCubit',
  'SharedNotesSyncService',
  'SwapHistoryStore',
  'WalletConnectService',
  'BrowserTabsCubit',
  'BrowserBookmarksCubit',
  'CompanionBridge',
  'EthProviderBridge',
  'SolanaProviderBridge',
  'TronProviderBridge',
] as const;

export type BoundService = (typeof boundServices)[number];

const tokens = new Map(boundServices.map((name) => [name, token<ProfileBound>(name)]));

/**
 * Takes the place of `token` for these services; nothing else is needed for a profile change to reset them:
 *
 *     export const contactsCubitToken = boundServiceToken<ContactsCubit>('ContactsCubit');
 */
export function boundServiceToken<T extends ProfileBound>(name: BoundService): Token<T> {
  return tokens.get(name) as Token<T>;
}

export const ProfileManifest = {
  /** The services that are in use. The others are made for the profile that is loaded by then. */
  resolveBound(locator: ServiceLocator): ProfileBound[] {
    return [...tokens.values()].flatMap((token) => locator.peek(token) ?? []);
  },
} as const;
