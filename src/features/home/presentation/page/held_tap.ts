import type { HomeActions } from './home_view';
import { idleHomeActions } from './idle_home_actions';

type PlainAction = {
  [Name in keyof HomeActions]-?: NonNullable<HomeActions[Name]> extends () => void ? Name : never;
}[keyof HomeActions];

/** What was tapped on the home of a wallet that still opened. */
export interface HeldTap {
  readonly walletId: string;
  readonly action: keyof HomeActions;
  readonly run: (actions: HomeActions) => void;
}

/**
 * What leads somewhere is done as soon as the wallet is open; the last tap counts. What would move money, or change a card
 * that may be out of date by then, can't be tapped yet.
 */
export function heldActions(walletId: string, hold: (tap: HeldTap) => void): HomeActions {
  const later = (action: PlainAction) => () =>
    hold({ walletId, action, run: (actions) => void actions[action]?.() });
  return {
    ...idleHomeActions,
    send: later('send'),
    receive: later('receive'),
    swap: idleHomeActions.swap && later('swap'),
    scan: later('scan'),
    openSettings: later('openSettings'),
    openSyncDetails: later('openSyncDetails'),
    openLockedBalance: later('openLockedBalance'),
    manageAssets: later('manageAssets'),
    viewPools: later('viewPools'),
    openStaking: later('openStaking'),
    claimAlias: later('claimAlias'),
    declineAlias: later('declineAlias'),
    viewActivity: later('viewActivity'),
    openActivity: (item) =>
      hold({ walletId, action: 'openActivity', run: (actions) => actions.openActivity(item) }),
  };
}
