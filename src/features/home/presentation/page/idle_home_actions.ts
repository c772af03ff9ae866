/*
 * Supplies a full set of home actions that do nothing. The gallery uses it as it is, and
 * heldActions spreads it as a base, so whatever that doesn't override stays without effect.
 */
import { FeatureFlags } from '#/config/feature_flags';
import type { HomeActions } from './home_view';

const nothing = () => {};

/** For a home that is only looked at. */
export const idleHomeActions: HomeActions = {
  toggleHidden: nothing,
  send: nothing,
  receive: nothing,
  // The flag is read at each access, not when the module loads. Spreading the object calls the
  // getter once and copies its result.
  get swap() {
    return FeatureFlags.enableSwap ? nothing : undefined;
  },
  scan: nothing,
  openSettings: nothing,
  openSyncDetails: nothing,
  openLockedBalance: nothing,
  refresh: async () => {},
  retryConnection: nothing,
  shield: nothing,
  snoozeShield: nothing,
  runMigrationStep: nothing,
  manageAssets: nothing,
  viewPools: nothing,
  openStaking: nothing,
  claimAlias: nothing,
  declineAlias: nothing,
  reorderAssets: nothing,
  liftAsset: nothing,
  viewActivity: nothing,
  openActivity: nothing,
};
