import { NetworkFailure } from '#/core/error/failures';
import type { ConnectionTrouble } from '#/core/session/use_connection_trouble';
import { ConnectingSyncStatus } from '#/core/wallet/sync_status';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { initSampleAssets } from '../testing/sample_activity';
import { sampleHistoryState } from '../testing/sample_history_state';
import type { HistoryState } from './history_state';
import { type HistoryActions, HistoryView, type SearchTexts } from './history_view';
import { OlderMissing } from './older_missing';

initSampleAssets();
const now = new Date();
const searchTexts: SearchTexts = { recipients: new Map(), notes: new Map() };
const actions: HistoryActions = {
  retry: () => {},
  refresh: async () => {},
  loadOlder: () => {},
  open: () => {},
  receive: () => {},
};
const failure = new NetworkFailure('no route');

const states: readonly (readonly [
  title: string,
  changes: Partial<HistoryState>,
  trouble?: ConnectionTrouble,
])[] = [
  ['Nothing yet', { transfers: [] }],
  ['Being read', { status: 'loading', transfers: [] }],
  ['Could not be read', { status: 'error', transfers: [], failure }],
  [
    'The first sync since the wallet was opened',
    { hasSyncedOnce: false, syncStatus: new ConnectingSyncStatus() },
  ],
  ['Without a network', {}, 'offline'],
  ['Without a node', {}, 'unreachable'],
  ['Rows that could not be refreshed', { failure }],
];

export default function HistoryStates({ coin }: GalleryPageProps) {
  return (
    <Samples>
      {states.map(([title, changes, trouble = null]) => (
        <Sample key={title} title={title}>
          <div style={{ height: 560, margin: '0 -20px' }}>
            <HistoryView
              coin={coin}
              state={sampleHistoryState(coin, now).copyWith(changes)}
              searchTexts={searchTexts}
              trouble={trouble}
              now={now}
              actions={actions}
            />
          </div>
        </Sample>
      ))}
      <Sample title="The end, where older rows could not be read">
        <OlderMissing onRetry={actions.loadOlder} />
      </Sample>
    </Samples>
  );
}
