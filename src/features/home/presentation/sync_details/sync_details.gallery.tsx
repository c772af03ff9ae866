/*
 * Shows the recovery card and the sync sheet in their various states on one gallery page, without
 * a wallet or a network. Each sheet sample is a title, some changes to a common home state and,
 * where needed, changes to the view's props. The page merges these over its defaults, so a sample
 * names only what sets it apart. The handlers do nothing.
 */
import type { ComponentProps } from 'react';
import { DaemonNode } from '#/core/nodes/daemon_node';
import type { NodeConnectionState } from '#/core/session/node_connection';
import {
  ConnectingSyncStatus,
  EngineStoppedSyncStatus,
  FailedSyncStatus,
  NotConnectedSyncStatus,
  ScanningSyncStatus,
  type SyncDetail,
  SyncedSyncStatus,
  SyncingSyncStatus,
} from '#/core/wallet/sync_status';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { sampleConnection } from '../../testing/sample_connection';
import { sampleHomeState } from '../../testing/sample_home_state';
import { SheetSample } from '../../testing/sheet_sample';
import type { WalletHomeState } from '../wallet_home_state';
import { RecoveryScanCard } from './recovery_scan_card';
import { SyncDetailsView } from './sync_details_view';

const minute = 60_000;
const nothing = () => {};

/**
 * The heights match those in blocks below, so the samples with and without steps show the same
 * sync.
 */
const detail: SyncDetail = {
  stage: 'gettingBlocks',
  downloadSpeed: 2_340_000,
  walletHeight: 1_234_000,
  daemonHeight: 1_250_500,
  scanStartHeight: null,
};
const blocks = { current: 1_234_000, target: 1_250_500 };
/**
 * Figures shared by the samples that are well under way. They read 42%, about 87 blocks per
 * second, 2h 5m left and 1:04:00 elapsed.
 */
const counted = {
  syncDisplayProgress: 0.42,
  syncBlocksPerSec: 87.4,
  syncEta: 125 * minute,
  syncElapsed: 64 * minute,
};
/**
 * Despite its name this is the message of a failed sync. Its long address without spaces shows how
 * the sheet copes with text that is hard to wrap.
 */
const connection = 'The node at zcash.light-wallet-server.example.com:9067 did not answer in 30 seconds';

/**
 * The state is no prop of the view. The page takes it out and builds the sample connection from
 * it, and a sample that has one also gets a chosen node of the user's own. What remains is spread
 * last and so overrides the default props.
 */
type ViewProps = Partial<ComponentProps<typeof SyncDetailsView>> & { readonly state?: NodeConnectionState };
/**
 * The title is also the React key of its sample, so no two may be alike. The third entry can be
 * left out, as the page falls back to an empty object.
 */
const samples: readonly (readonly [title: string, sync: Partial<WalletHomeState>, changes?: ViewProps])[] = [
  ['Up to date', { syncStatus: SyncedSyncStatus.instance }],
  ['The node is behind', { syncStatus: SyncedSyncStatus.instance }, { state: 'behind' }],
  ['Connecting', { syncStatus: ConnectingSyncStatus.instance, syncElapsed: 2_000 }],
  ['Blocks', { ...counted, syncStatus: new SyncingSyncStatus(blocks) }],
  ['Steps', { ...counted, syncStatus: new SyncingSyncStatus({ ...blocks, detail }) }],
  [
    'Restoring, with a long name',
    { ...counted, syncStatus: new ScanningSyncStatus(0.42, true) },
    { isRestoring: true, walletName: 'Everything that we save for the house by the sea' },
  ],
  ['Nothing known yet', { syncStatus: new ScanningSyncStatus(0, false) }],
  ['Failed', { syncStatus: new FailedSyncStatus(connection) }, { state: 'unreachable' }],
  [
    'No node answers',
    { syncStatus: ConnectingSyncStatus.instance, syncElapsed: 4 * minute },
    { state: 'unreachable' },
  ],
  [
    'Another node is looked for',
    { syncStatus: new FailedSyncStatus() },
    { state: 'unreachable', isSwitching: true },
  ],
  [
    'The engine has ended',
    {
      syncStatus: new EngineStoppedSyncStatus(
        'The wallet engine has stopped; the wallet must be opened again',
      ),
    },
    { onReopen: nothing },
  ],
  ['Not connected', { syncStatus: NotConnectedSyncStatus.instance }],
];

export default function SyncDetailsGallery({ coin }: GalleryPageProps) {
  const home = sampleHomeState(coin);
  // The second argument marks the progress as a guess, so the card reads "About 42%". The other
  // card has no such figures and shows how it looks before the scan has begun.
  const scanning = home.copyWith({ ...counted, syncStatus: new ScanningSyncStatus(0.42, true) });
  return (
    <Samples>
      <Sample title="On the home">
        <RecoveryScanCard sync={scanning} onTap={nothing} />
      </Sample>
      <Sample title="At its beginning">
        <RecoveryScanCard
          sync={home.copyWith({ syncStatus: ConnectingSyncStatus.instance })}
          onTap={nothing}
        />
      </Sample>
      {samples.map(([title, sync, { state, ...changes } = {}]) => (
        <SheetSample key={title} title={title}>
          <SyncDetailsView
            sync={home.copyWith(sync)}
            isRestoring={false}
            walletName="Savings"
            connection={sampleConnection(coin, state)}
            chosenNode={state ? DaemonNode.custom(coin, 'my-own-node.at-home.example:8443') : null}
            isSwitching={false}
            onSwitchNode={nothing}
            onClose={nothing}
            {...changes}
          />
        </SheetSample>
      ))}
    </Samples>
  );
}
