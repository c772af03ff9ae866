import { TextField } from '#/design_system/controls/text_field';
import { ZareriCtaButton } from '#/design_system/controls/zareri_cta_button';
import { PushScreenHeader } from '#/design_system/surfaces/push_screen_header';
import type { ScanResult } from '#/features/scanner/domain/scan_result';
import { SendMessages } from '#/l10n/send_messages';
import { SendAmountChanged, SendDestinationChanged, SendReviewRequested } from '../send_event';
import type { SendScreenProps } from '../send_screen_props';
import styles from '../send_view.module.css';

interface SendKeypadFormProps extends SendScreenProps {
  /** Null when the user comes back without a code. */
  readonly scan: () => Promise<ScanResult | null>;
}

/** Whom to pay, and how much. */
export function SendKeypadForm({ state, add, onLeave }: SendKeypadFormProps) {
  const { amountInput, asset, canReview, destination, failure, status } = state;
  return (
    <main className={styles.page}>
      <PushScreenHeader title={SendMessages.send} onBack={onLeave} />
      <div className={styles.plain}>
        <TextField
          label={SendMessages.to}
          value={destination}
          viewKey="send_destination"
          onChange={({ target }) => add(new SendDestinationChanged({ destination: target.value }))}
        />
        <TextField
          label={asset.ticker}
          value={amountInput}
          viewKey="send_amount"
          onChange={({ target }) => add(new SendAmountChanged({ amount: target.value }))}
        />
        {failure && <p role="alert">{failure.localizedMessage()}</p>}
        <ZareriCtaButton
          label={SendMessages.review}
          busy={status === 'validating'}
          onPressed={canReview ? () => add(new SendReviewRequested()) : undefined}
          viewKey="send_review"
        />
      </div>
    </main>
  );
}
