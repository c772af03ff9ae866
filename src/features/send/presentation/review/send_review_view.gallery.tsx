/*
 * Shows the review of a sample payment, with local state in place of the real handling of events.
 * What the two switches send is written back into that state, so they move; other events, such as
 * a confirmation or an edited note, are dropped.
 */
import { useState } from 'react';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { ZareriBackground } from '#/design_system/surfaces/zareri_background';
import { initSampleWallet } from '../../testing/init_sample_wallet';
import { sampleSendReview } from '../../testing/sample_send_state';
import { SendIncludeTransparentChanged, SendNoteShareChanged } from '../send_event';
import { SendReviewView } from './send_review_view';

initSampleWallet('Everyday wallet');

/** The whole screen. Its switches work. */
export default function SendReview({ coin }: GalleryPageProps) {
  // Built by a function, so once per mount: a new `coin` alone doesn't replace the sample.
  const [state, setState] = useState(() => sampleSendReview(coin));
  return (
    <ZareriBackground>
      <SendReviewView
        state={state}
        add={(event) => {
          if (event instanceof SendIncludeTransparentChanged) {
            setState(state.copyWith({ includeTransparentFunds: event.isIncluded }));
          } else if (event instanceof SendNoteShareChanged) {
            setState(state.copyWith({ shareNoteOnChain: event.isShared }));
          }
        }}
      />
    </ZareriBackground>
  );
}
