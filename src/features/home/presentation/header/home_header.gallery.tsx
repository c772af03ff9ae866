/*
 * Lays out the home header in its various states for the coin that the gallery passes in. Every
 * sample starts from one full set of props and names only what differs. The changes replace whole
 * fields, so a sample that alters the sync state has to spread the synced one first, and a sample
 * with its own actions gets none of those picked for the coin.
 */
import type { ComponentProps } from 'react';
import { chainCapabilities } from '#/config/chain_capabilities';
import {
  ConnectingSyncStatus,
  FailedSyncStatus,
  ScanningSyncStatus,
  SyncedSyncStatus,
  SyncingSyncStatus,
} from '#/core/wallet/sync_status';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { WalletMessages } from '#/l10n/wallet_messages';
import { sampleLockedBalance } from '../../testing/sample_locked_balance';
import { idleHomeActions } from '../page/idle_home_actions';
import { HomeHeader } from './home_header';

/**
 * Typed through the header's own props, which leave out onTap: the header sets that from its
 * actions.
 */
const synced: ComponentProps<typeof HomeHeader>['sync'] = {
  status: SyncedSyncStatus.instance,
  connection: 'answering',
  displayProgress: null,
  eta: null,
  walletName: 'Savings',
  aliasHandle: null,
};
/**
 * In milliseconds. The longest sample uses 754 of them, which is 12 hours and 34 minutes.
 */
const minute = 60_000;
const longName = 'Everything that we save for the house by the sea';

type HeaderProps = Omit<ComponentProps<typeof HomeHeader>, 'coin'>;
const full: HeaderProps = {
  offline: false,
  hidden: false,
  total: '$12,345.67',
  lockedBalance: null,
  sync: synced,
  actions: idleHomeActions,
};

export default function HomeHeaderGallery({ coin }: GalleryPageProps) {
  // The header draws the swap pill only where the action exists, so an empty function is enough to
  // show it for a coin with several assets.
  const swaps = chainCapabilities[coin.name].multiAsset
    ? { ...idleHomeActions, swap: () => {} }
    : idleHomeActions;
  // The titles also serve as React keys, so no two may be the same.
  const samples: readonly (readonly [title: string, changes: Partial<HeaderProps>])[] = [
    [
      'Syncing, with a part that is locked',
      {
        lockedBalance: sampleLockedBalance(coin),
        sync: { ...synced, status: new SyncingSyncStatus({ current: 42, target: 100 }), eta: 12 * minute },
      },
    ],
    ['A short while after the sync', { sync: { ...synced, startBusy: true } }],
    ['Sync failed', { sync: { ...synced, status: new FailedSyncStatus() } }],
    [
      'Everything at its longest',
      {
        total: '$1,234,567,890.12',
        lockedBalance: sampleLockedBalance(coin, { share: '100%' }),
        sync: { ...synced, status: new ScanningSyncStatus(0.42, true), eta: 754 * minute },
        actions: { ...idleHomeActions, swap: () => {}, openDapps: () => {} },
      },
    ],
    ['A long name, and nothing in the wallet', { total: '$0.00', sync: { ...synced, walletName: longName } }],
    [
      'Hidden',
      {
        hidden: true,
        lockedBalance: sampleLockedBalance(coin),
        sync: { ...synced, aliasHandle: '@satoshi' },
      },
    ],
    ['The node lacks blocks', { sync: { ...synced, connection: 'behind' } }],
    ['Offline', { offline: true }],
    [
      'Another wallet opens',
      {
        awaited: 'send',
        total: null,
        sync: {
          ...synced,
          status: ConnectingSyncStatus.instance,
          overrideLabel: WalletMessages.opening,
        },
      },
    ],
  ];
  // The changes are spread last and win over both the full set and the coin's actions. That is how
  // the longest sample shows swap and dApps whatever the coin is.
  return (
    <Samples>
      {samples.map(([title, changes]) => (
        <Sample key={title} title={title}>
          <div style={{ margin: '0 -20px' }}>
            <HomeHeader coin={coin} {...full} actions={swaps} {...changes} />
          </div>
        </Sample>
      ))}
    </Samples>
  );
}
