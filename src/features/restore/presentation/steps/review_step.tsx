/*
 * Lists what a backup contains and asks for a confirmation. The heading and the rows come from
 * `items`, while the button and the note on scanning go by `toRestore`. Further notes appear just
 * where they apply, for a resumed restore, an older backup, extra data or unknown wallets. Nothing
 * is restored here: the two callbacks leave that to the caller.
 */
import { chainCapabilities } from '#/config/chain_capabilities';
import { ZareriCtaButton } from '#/design_system/controls/zareri_cta_button';
import { StepFrame } from '#/design_system/steps/step_frame';
import { StepNote } from '#/design_system/steps/step_note';
import setupText from '#/design_system/steps/step_text.module.css';
import { CloudRestoreMessages } from '#/l10n/cloud_restore_messages';
import type { CloudRestoreState } from '../cloud_restore_state';
import { sinceBackup } from '../since_backup';
import { extrasLine } from './extras_line';
import styles from './review_step.module.css';
import { WalletRows } from './wallet_rows';

interface ReviewStepProps {
  readonly state: CloudRestoreState;
  readonly title: string;
  /**
   * Handed in, so that the age of the backup is measured against the caller's time and not a clock
   * read here.
   */
  readonly now: Date;
  readonly onConfirm: () => void;
  readonly onBack: () => void;
}

/** What the backup holds, before anything is done. */
export function ReviewStep({ state, title, now, onConfirm, onBack }: ReviewStepProps) {
  // A null `backedUpAtMs` drops the line with the age. `resuming` replaces the count on the button
  // with the continue label and adds the note on what was restored earlier.
  const { backedUpAtMs, extras, items, olderThanLatest, resumedRestored, resuming, toRestore } = state;
  const others = extrasLine(extras);
  // With 5 items of which 2 are to be restored, the heading gets 5 and the button 2. One coin in
  // `toRestore` with `restoreScans` is enough for the last note.
  return (
    <StepFrame
      title={title}
      onBack={onBack}
      actions={
        <ZareriCtaButton
          label={
            resuming
              ? CloudRestoreMessages.continueRestore
              : CloudRestoreMessages.cloudRestoreButton(toRestore.length)
          }
          viewKey="cloud_restore_confirm"
          onPressed={onConfirm}
        />
      }
    >
      <div className={styles.head}>
        <h2 className={setupText.headline}>{CloudRestoreMessages.cloudRestoreFoundTitle(items.length)}</h2>
        {backedUpAtMs !== null && (
          <StepNote text={sinceBackup(backedUpAtMs, now, CloudRestoreMessages.cloudRestoreBackedUp)} />
        )}
      </div>
      {resuming && (
        <StepNote
          text={CloudRestoreMessages.cloudRestoreResumeNote(resumedRestored)}
          viewKey="cloud_restore_resume_note"
        />
      )}
      {olderThanLatest && <StepNote text={CloudRestoreMessages.olderThanLatest} tone="warning" />}
      {items.length > 0 && <WalletRows items={items} />}
      {others && <StepNote text={others} viewKey="cloud_restore_extras" />}
      {state.unknownWallets > 0 && (
        <StepNote
          text={CloudRestoreMessages.cloudRestoreUnknownWallets(state.unknownWallets)}
          tone="warning"
        />
      )}
      {toRestore.some(({ coin }) => chainCapabilities[coin.name].restoreScans) && (
        <StepNote text={CloudRestoreMessages.scansAfterwards} />
      )}
    </StepFrame>
  );
}
