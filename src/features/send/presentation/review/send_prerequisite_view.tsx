/*
 * Asks for a download that a payment needs first, with its size and the reason. The answer goes to
 * the caller; once `isFulfilling` is set, the bar is busy and offers neither the download nor a
 * way to decline.
 */
import type { SendPrerequisite } from '#/core/wallet/send_prerequisite';
import { SendCtaBar } from '#/design_system/payment/send_cta_bar';
import { SendMessages } from '#/l10n/send_messages';
import styles from './send_prerequisite_view.module.css';

interface SendPrerequisiteViewProps {
  readonly prerequisite: SendPrerequisite;
  /** The download runs, and nothing stops it. */
  readonly isFulfilling: boolean;
  readonly onAccept: () => void;
  readonly onDecline: () => void;
}

export function SendPrerequisiteView({
  prerequisite: { downloadBytes, reason },
  isFulfilling,
  onAccept,
  onDecline,
}: SendPrerequisiteViewProps) {
  // Decimal megabytes, rounded to whole ones: 47,400,000 bytes read "47 MB", and fewer than
  // 500,000 read "0 MB".
  const size = `${Math.round(downloadBytes / 1_000_000)} MB`;
  // Holds a function, not a text: the size is filled in where the body is drawn. Any other reason
  // gets the text about spending.
  const bodyOf =
    reason === 'paysSaplingAddress' ? SendMessages.saplingParamsBodyPay : SendMessages.saplingParamsBodySpend;
  return (
    <div className={styles.end}>
      <div className={styles.texts}>
        <h2 className={styles.title} data-key="send_prerequisite_title">
          {SendMessages.prerequisiteTitle}
        </h2>
        <p className={styles.body} data-key="send_prerequisite_body">
          {bodyOf(size)}
        </p>
      </div>
      <SendCtaBar
        label={isFulfilling ? SendMessages.downloading : SendMessages.downloadAndSend}
        busy={isFulfilling}
        onPressed={isFulfilling ? undefined : onAccept}
        viewKey="send_prerequisite_download"
        secondaryLabel={isFulfilling ? undefined : SendMessages.notNow}
        onSecondary={onDecline}
        secondaryKey="send_prerequisite_not_now"
        backdrop="transparent"
      />
    </div>
  );
}
