import { nativeAsset } from '#/core/assets/native_asset';
import { AmountFormatter } from '#/core/money/amount_formatter';
import { ZareriCtaButton } from '#/design_system/controls/zareri_cta_button';
import { PushScreenHeader } from '#/design_system/surfaces/push_screen_header';
import { SendMessages } from '#/l10n/send_messages';
import { SendConfirmed, SendEditRequested } from '../send_event';
import type { SendScreenProps } from '../send_screen_props';
import styles from '../send_view.module.css';

/** What is about to leave, before it does. */
export function SendReviewView({ state, add }: SendScreenProps) {
  const { coin, failure, replanning, request, status } = state;
  const isBusy = status === 'submitting' || replanning;
  if (!request) {
    return null;
  }
  const { amount, asset, destination, fee } = request;
  const native = nativeAsset(coin);
  return (
    <main className={styles.page}>
      <PushScreenHeader
        title={SendMessages.reviewTitle}
        onBack={isBusy ? undefined : () => add(new SendEditRequested())}
      />
      <div className={styles.plain}>
        <p data-key="send_review_amount">
          {AmountFormatter.format(amount, asset)} {asset.ticker}
        </p>
        <p data-key="send_review_address">{destination}</p>
        <p>
          {SendMessages.networkFee}: {AmountFormatter.format(fee, native)} {native.ticker}
        </p>
        {failure && <p role="alert">{failure.localizedMessage()}</p>}
        <ZareriCtaButton
          label={status === 'submitting' ? SendMessages.sending : SendMessages.confirm}
          busy={isBusy}
          onPressed={isBusy ? undefined : () => add(new SendConfirmed())}
          viewKey="send_confirm"
        />
      </div>
    </main>
  );
}
