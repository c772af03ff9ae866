/*
 * Gives a home view actions that do nothing, so that it can be shown without a wallet behind it.
 */
import type { HomeActions } from '../presentation/page/home_view';

const nothing = () => {};

/** For a home that is only looked at. */
export const sampleHomeActions: HomeActions = {
  toggleHidden: nothing,
  send: nothing,
  receive: nothing,
  scan: nothing,
  openSettings: nothing,
  openSyncDetails: nothing,
  openLockedBalance: nothing,
  // Async unlike the others, and finished at once.
  refresh: async () => {},
  retryConnection: nothing,
  shield: nothing,
  snoozeShield: nothing,
  runMigrationStep: nothing,
  manageAssets: nothing,
  viewPools: nothing,
  openStaking: nothing,
  reorderAssets: nothing,
  liftAsset: nothing,
  viewActivity: nothing,
  openActivity: nothing,
};
