import { VerifiedAssets } from '#/core/assets/verified_assets';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { sampleSent } from '../../testing/sample_send_state';
import { SentAmountCard } from './sent_amount_card';
import { SentDetailsCard } from './sent_details_card';
import { SettlementStatus } from './settlement_status';

const longName = 'A wallet whose name is much longer than any phone is wide';

/** What doesn't happen each time. */
export default function SendSuccessParts({ coin }: GalleryPageProps) {
  const sent = sampleSent(coin);
  const { confirmationProgress: progress, request } = sent;
  const { daiOnEthereum: asset } = VerifiedAssets;
  const largest = request?.copyWith({ asset, amount: 123_456_789_012n * 10n ** 18n + 10n ** 15n });
  const split = ['a', 'b', 'c'].map((digit) => digit.repeat(64)).join(';');
  return (
    <Samples>
      <Sample title="Settling">
        {progress &&
          [...new Set([0, 1, progress.target])].map((confirmations) => (
            <SettlementStatus key={confirmations} progress={progress.copyWith({ confirmations })} />
          ))}
      </Sample>
      {request && largest && (
        <>
          <Sample title="The longest of everything">
            <SentAmountCard
              coin={coin}
              request={largest}
              usdValue={123_456_789_012.34}
              walletName={longName}
            />
          </Sample>
          <Sample title="In several transactions">
            <SentDetailsCard state={sent.copyWith({ txHash: split })} request={request} />
          </Sample>
          <Sample title="A short hash">
            <SentDetailsCard
              state={sent.copyWith({ txHash: 'c0ffee0123456789abcdef01' })}
              request={request}
            />
          </Sample>
        </>
      )}
    </Samples>
  );
}
