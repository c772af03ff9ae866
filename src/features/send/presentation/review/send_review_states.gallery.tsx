/*
 * Shows the rarer looks of the review for a chosen coin: variants copied from one sample state,
 * then the prerequisite panel with its reasons and its running download. Each action is the same
 * empty function, so a tap changes nothing here.
 */
import { nativeAsset } from '#/core/assets/native_asset';
import { verifiedAssets } from '#/core/assets/verified_assets';
import { PrerequisiteFailure } from '#/core/error/prerequisite_failure';
import { SaplingParamsPrerequisite } from '#/core/wallet/send_prerequisite';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { ZareriBackground } from '#/design_system/surfaces/zareri_background';
import { initSampleWallet } from '../../testing/init_sample_wallet';
import { sampleSendReview } from '../../testing/sample_send_state';
import type { SendState } from '../send_state';
import { SendPrerequisiteView } from './send_prerequisite_view';
import { SendReviewView } from './send_review_view';

initSampleWallet('Everyday wallet');
const press = () => {};
/**
 * Pulls a sample 20px beyond its container on the left and right.
 */
const toTheEdges = { margin: '0 -20px' };
const panel = { ...toTheEdges, background: 'var(--accent-dark-shade-1)', borderRadius: '24px 24px 0 0' };

/** What doesn't happen each time. */
export default function SendReviewStates({ coin }: GalleryPageProps) {
  const review = sampleSendReview(coin);
  // The keys are both titles and React keys. An amount of `1n` is a single atomic unit, so that an
  // ordinary fee outweighs it. A null `request` brings up the loading view, which is why that
  // sample is 200px high and not 1000.
  const screens = {
    'the longest of everything': withLongest(review),
    'a fee above its worth': review.copyWith({ request: review.request?.copyWith({ amount: 1n }) }),
    'on its way': review.copyWith({ status: 'submitting' }),
    refused: review.copyWith({ failure: new PrerequisiteFailure('offline') }),
    'being prepared': review.copyWith({ request: null }),
  };
  // `as const` keeps each row a pair with a literal reason; without it, both parts would widen to
  // `string | boolean`.
  const downloads = [
    ['paysSaplingAddress', false],
    ['spendsSaplingNotes', false],
    ['spendsSaplingNotes', true],
  ] as const;
  return (
    <Samples>
      {Object.entries(screens).map(([title, state]) => (
        <Sample key={title} title={title}>
          <div style={{ ...toTheEdges, height: state.request ? 1000 : 200 }}>
            <ZareriBackground>
              <SendReviewView state={state} add={press} />
            </ZareriBackground>
          </div>
        </Sample>
      ))}
      {downloads.map(([reason, isFulfilling]) => (
        <Sample key={`${reason} ${isFulfilling}`} title={isFulfilling ? 'downloading' : reason}>
          <div style={panel}>
            <SendPrerequisiteView
              prerequisite={new SaplingParamsPrerequisite({ reason })}
              isFulfilling={isFulfilling}
              onAccept={press}
              onDecline={press}
            />
          </div>
        </Sample>
      ))}
    </Samples>
  );
}

/** A token, where the chain has some. */
function withLongest(review: SendState): SendState {
  const { coin, request, sendTerms } = review;
  const native = nativeAsset(coin);
  // The native coin is skipped by its id, as the list may hold it too; it is the fallback where no
  // other asset matches the chain.
  const asset = verifiedAssets.find(({ chainCoin, id }) => chainCoin === coin && id !== native.id) ?? native;
  // Scaled so that the figure stays equally long from 8 decimals upwards: with 8 or with 18 it is
  // 123,456,789,012.3456789. Below 8 the exponent stays 0, since a negative one makes a BigInt
  // power throw; 6 decimals give 12,345,678,901,234.56789.
  const amount = 12_345_678_901_234_567_890n * 10n ** BigInt(Math.max(0, asset.decimals - 8));
  // `&&` leaves a `recipientGets` of null as it is, so that its row doesn't appear for a coin
  // whose sample has none.
  return review.copyWith({
    request: request?.copyWith({ asset, amount, fee: 123_456_789n }),
    sendTerms: sendTerms.copyWith({ recipientGets: sendTerms.recipientGets && amount }),
    usdPrices: new Map([
      [asset.id, 67_890.12],
      [native.id, 67_890.12],
    ]),
    resolvedAliasName: 'abcdefghijklmnopqrstuvwxy',
    note: 'A note that is much longer than its field is wide, so that it takes all of the lines that there are',
    memo: 'A message that is much longer than its row is wide. '.repeat(5),
    shareNoteOnChain: true,
  });
}
