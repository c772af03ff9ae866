import { ZareriCtaButton } from '#/design_system/controls/zareri_cta_button';
import { SendMessages } from '#/l10n/send_messages';
import type { SendScreenProps } from '../send_screen_props';
import styles from '../send_view.module.css';

/** The payment has left. */
export function SendSuccessView({ state, onLeave }: SendScreenProps) {
  return (
    <main className={styles.page}>
      <div className={styles.plain}>
        <h1 className="headline-large">{SendMessages.sent}</h1>
        <p data-key="send_success_hash">{state.primaryTxHash}</p>
        <ZareriCtaButton label={SendMessages.done} onPressed={onLeave} viewKey="send_done" />
      </div>
    </main>
  );
}
