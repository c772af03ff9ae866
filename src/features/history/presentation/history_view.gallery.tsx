import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { delay } from '#/toolkit/timers';
import { initSampleAssets } from '../testing/sample_activity';
import { sampleHistoryState } from '../testing/sample_history_state';
import { type HistoryActions, HistoryView, type SearchTexts } from './history_view';

initSampleAssets();
const now = new Date();
const searchTexts: SearchTexts = { recipients: new Map(), notes: new Map() };
const actions: HistoryActions = {
  retry: () => {},
  refresh: () => delay(2_000),
  loadOlder: () => {},
  open: () => {},
  receive: () => {},
};

export default function History({ coin }: GalleryPageProps) {
  return (
    <HistoryView
      coin={coin}
      state={sampleHistoryState(coin, now)}
      searchTexts={searchTexts}
      trouble={null}
      now={now}
      actions={actions}
      onBack={() => {}}
    />
  );
}
