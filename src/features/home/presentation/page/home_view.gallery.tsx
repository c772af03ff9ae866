/*
 * Shows HomeView in its notable situations for one coin, such as hidden, offline or restoring.
 * Each sample states only how it differs from a shared set of props, which is based on a full
 * home; an emptied copy of that home serves the wallets without funds. The actions do nothing, so
 * tapping a sample leads nowhere.
 */
import type { ComponentProps } from 'react';
import { chainCapabilities } from '#/config/chain_capabilities';
import { ConnectingSyncStatus, FailedSyncStatus, ScanningSyncStatus } from '#/core/wallet/sync_status';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { initSampleAssets } from '#/features/history/testing/sample_activity';
import { zeroSeedFor } from '../../domain/zero_seed_for';
import { sampleConnection } from '../../testing/sample_connection';
import { sampleHomeState } from '../../testing/sample_home_state';
import { HomeView } from './home_view';
import { idleHomeActions } from './idle_home_actions';

// Runs once when the module loads, before a sample state is made.
initSampleAssets();
/**
 * In milliseconds: the 125 minutes left in the restoring sample are 7,500,000, or 2 hours and 5
 * minutes.
 */
const minute = 60_000;

/** As tall as they are: on a phone each of them scrolls. */
export default function HomeViewGallery({ coin }: GalleryPageProps) {
  const full = sampleHomeState(coin);
  // Copied from the full home, so that coin and settings stay the same. The null stake takes the
  // staking card away, where 0n would still show it.
  const empty = full.copyWith({
    balances: zeroSeedFor(coin),
    recentTransfers: [],
    stakedBalance: null,
    shieldableBalance: null,
    migration: null,
  });
  // Not every chain has aliases or scans its history on a restore; the samples below leave out
  // what the coin can't show.
  const { aliases: hasAliases, restoreScans } = chainCapabilities[coin.name];
  // Typed by the view's own props, so a new required prop fails to compile here until it is given
  // a value.
  const props: ComponentProps<typeof HomeView> = {
    home: full,
    walletName: `${coin.displayName} Wallet`,
    aliasHandle: '',
    isRestoring: false,
    isFirstFrame: false,
    hidden: false,
    lastSyncedAt: new Date(),
    offline: null,
    connection: null,
    offersAlias: false,
    actions: idleHomeActions,
  };
  // The title is also the React key, so no two samples may share one. For a coin whose restore
  // doesn't scan, an empty array is spread and the restoring sample is simply absent. `as const`
  // keeps that sample a pair of title and changes instead of a loose array.
  const samples: readonly (readonly [title: string, changes: Partial<typeof props>])[] = [
    ['Full', {}],
    ['New and empty', { home: empty, offersAlias: true }],
    ['Hidden', { hidden: true, aliasHandle: hasAliases ? '@satoshi' : '' }],
    ['Offline', { offline: { isRetrying: false } }],
    [
      'No node answers, and no price is known',
      {
        home: full.copyWith({ syncStatus: new FailedSyncStatus(), usdPrices: new Map() }),
        connection: sampleConnection(coin, 'unreachable'),
      },
    ],
    [
      'A wallet that was never read, and no node answers',
      {
        home: empty.copyWith({ syncStatus: ConnectingSyncStatus.instance, isUnread: true }),
        lastSyncedAt: null,
        connection: sampleConnection(coin, 'unreachable'),
      },
    ],
    ['The node is behind', { connection: sampleConnection(coin, 'behind') }],
    ...(restoreScans
      ? [
          [
            'Restoring',
            {
              isRestoring: true,
              home: empty.copyWith({
                syncStatus: new ScanningSyncStatus(0.42, false),
                syncEta: 125 * minute,
                syncElapsed: 64 * minute,
              }),
            },
          ] as const,
        ]
      : []),
    ['Another wallet opens', { isOpening: true }],
  ];
  // The changes are spread after the shared props and so replace them.
  return (
    <Samples>
      {samples.map(([title, changes]) => (
        <Sample key={title} title={title}>
          <div style={{ margin: '0 -20px' }}>
            <HomeView {...props} {...changes} />
          </div>
        </Sample>
      ))}
    </Samples>
  );
}
