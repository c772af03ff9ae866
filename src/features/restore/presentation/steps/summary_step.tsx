/*
 * Presents the end of a restore: the words from `outcomeOf`, then the restored decoys and the
 * wallets that failed. The buttons depend on two values, the outcome's `next` and the wallet that
 * can be opened. A next step takes the main button and makes opening the quiet one; without it,
 * opening is the main button. Leaving is offered just when there is no wallet to open.
 */
import { GlassButton } from '#/design_system/controls/glass_button';
import { ZareriCtaButton } from '#/design_system/controls/zareri_cta_button';
import { CheckCircleFilledIcon, InfoIcon } from '#/design_system/icons/icons';
import { StepFrame } from '#/design_system/steps/step_frame';
import { StepNote } from '#/design_system/steps/step_note';
import setupText from '#/design_system/steps/step_text.module.css';
import { SettingsSection } from '#/design_system/surfaces/settings_section';
import { CloudRestoreMessages } from '#/l10n/cloud_restore_messages';
import type { CloudRestoreState } from '../cloud_restore_state';
import { RestoreMessage } from './restore_message';
import { outcomeOf } from './restore_outcome';
import styles from './summary_step.module.css';
import { FailedRows } from './wallet_rows';

interface SummaryStepProps {
  readonly state: CloudRestoreState;
  readonly title: string;
  readonly fromFile: boolean;
  /** Why the restored wallet didn't open. */
  readonly openError: string | null;
  /**
   * Gets the first id in `report.restored`, even when several wallets were restored.
   */
  readonly onOpen: (walletId: string) => void;
  /** Left out where none can be set now. */
  readonly onSetDuressPin?: (walletId: string) => void;
  /**
   * Called both for continuing a stopped restore and for trying again; only the label differs.
   */
  readonly onContinue: () => void;
  readonly onLeave: () => void;
}

/** What is there now, and what isn't. */
export function SummaryStep(props: SummaryStepProps) {
  const { state, title, fromFile, openError, onOpen, onSetDuressPin, onContinue, onLeave } = props;
  // `items` serves to give the failed wallets their names and coins. The button for the duress PIN
  // needs three things at once: restored decoys, a handler and a wallet that can be opened.
  const { decoysRestored, items, report } = state;
  // Everything below is drawn from the report, so without one nothing is rendered.
  if (!report) {
    return null;
  }
  // Each of these adds its part only when it isn't empty: a note with the count of `alreadyHere`,
  // and a warning section for `failed`.
  const { alreadyHere, failed } = report;
  const outcome = outcomeOf(state, fromFile);
  // Undefined after a failed opening or when no wallet was restored. That takes away the buttons
  // for opening and for the duress PIN and brings the one for leaving, so the person isn't left
  // without a way out.
  const walletId = openError === null ? report.restored[0] : undefined;
  // A stopped restore with one restored wallet, for example, has the continue button first and the
  // quiet open button below. If opening that wallet then fails, the error and the back button take
  // the place of the latter.
  return (
    <StepFrame
      title={title}
      actions={
        <>
          {outcome.next !== null && (
            <ZareriCtaButton label={outcome.next} viewKey="cloud_restore_continue" onPressed={onContinue} />
          )}
          {openError !== null && (
            <div className={styles.error}>
              <StepNote text={openError} tone="error" viewKey="cloud_restore_open_error" />
            </div>
          )}
          {walletId !== undefined && outcome.next === null && (
            <ZareriCtaButton
              label={CloudRestoreMessages.openWallet}
              viewKey="cloud_restore_open"
              onPressed={() => onOpen(walletId)}
            />
          )}
          {walletId !== undefined && outcome.next !== null && (
            <button
              type="button"
              className={setupText.quiet}
              data-key="cloud_restore_open"
              onClick={() => onOpen(walletId)}
            >
              {CloudRestoreMessages.openWallet}
            </button>
          )}
          {walletId === undefined && (
            <button
              type="button"
              className={setupText.quiet}
              data-key="cloud_restore_leave"
              onClick={onLeave}
            >
              {CloudRestoreMessages.back}
            </button>
          )}
        </>
      }
    >
      <RestoreMessage
        icon={outcome.isComplete ? CheckCircleFilledIcon : InfoIcon}
        tone={outcome.isComplete ? 'done' : 'quiet'}
        title={outcome.title}
        titleKey="cloud_restore_done_title"
      >
        {outcome.note && <StepNote {...outcome.note} />}
        {alreadyHere.length > 0 && (
          <StepNote text={CloudRestoreMessages.cloudRestoreDoneAlreadyHere(alreadyHere.length)} />
        )}
      </RestoreMessage>
      {decoysRestored > 0 && (
        <SettingsSection>
          <div className={styles.decoys} data-key="cloud_restore_decoys">
            <h3 className={styles.heading}>{CloudRestoreMessages.cloudRestoreDecoysTitle(decoysRestored)}</h3>
            <StepNote text={CloudRestoreMessages.decoysOff} />
            {onSetDuressPin && walletId !== undefined && (
              <GlassButton
                label={CloudRestoreMessages.setDuressPin}
                variant="secondary"
                expand
                viewKey="cloud_restore_set_duress_pin"
                onPressed={() => onSetDuressPin(walletId)}
              />
            )}
          </div>
        </SettingsSection>
      )}
      {failed.size > 0 && (
        <div className={styles.failed}>
          <h3 className={styles.heading} data-tone="warning">
            {CloudRestoreMessages.cloudRestoreFailedHeading(failed.size)}
          </h3>
          <FailedRows failed={failed} items={items} />
          <StepNote text={CloudRestoreMessages.addByHand} />
        </div>
      )}
    </StepFrame>
  );
}
