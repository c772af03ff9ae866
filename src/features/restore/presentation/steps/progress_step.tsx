/*
 * Shows a running restore, first the wallets one by one and then the app data. While `phase` is
 * 'wallets' it counts them, shows the current one and offers to stop. In another phase the bar
 * gets no value and the stop button is gone. A press on that button just calls `onStop`, and the
 * new label appears once `stopRequested` comes back in the state.
 */
import { StepFrame } from '#/design_system/steps/step_frame';
import { StepNote } from '#/design_system/steps/step_note';
import setupText from '#/design_system/steps/step_text.module.css';
import { SettingsSection } from '#/design_system/surfaces/settings_section';
import { ProgressBar } from '#/design_system/views/progress_bar';
import { BackupRow } from '#/features/cloud_backup/presentation/backup_row';
import { CoinTile } from '#/features/cloud_backup/presentation/coin_tile';
import { CloudRestoreMessages } from '#/l10n/cloud_restore_messages';
import type { CloudRestoreState } from '../cloud_restore_state';
import styles from './progress_step.module.css';

interface ProgressStepProps {
  readonly state: CloudRestoreState;
  readonly title: string;
  readonly fromFile: boolean;
  readonly onStop: () => void;
}

export function ProgressStep({ state, title, fromFile, onStop }: ProgressStepProps) {
  const { progress, stopRequested } = state;
  // Until there is any progress these defaults describe a wallet phase with nothing counted: the
  // headline gets 1 of 1 and the bar null.
  const { coin = null, displayName = null, done = 0, phase = 'wallets', total = 0 } = progress ?? {};
  const isAtData = phase !== 'wallets';
  const wallets = Math.max(total, 1);
  const keepOpen = fromFile ? CloudRestoreMessages.keepOpenForFile : CloudRestoreMessages.keepOpen;
  // `done` counts the finished wallets, so the headline is about the next one: 2 done of 5 gives 3
  // of 5. With 5 done of 5 the minimum holds it at 5 instead of 6.
  const headline = isAtData
    ? CloudRestoreMessages.bringingBackData
    : CloudRestoreMessages.cloudRestoreProgressWallets(Math.min(done + 1, wallets), wallets);
  return (
    <StepFrame
      title={title}
      actions={
        !isAtData && (
          <button
            type="button"
            className={setupText.quiet}
            disabled={stopRequested}
            data-key="cloud_restore_stop"
            onClick={onStop}
          >
            {stopRequested ? CloudRestoreMessages.stopping : CloudRestoreMessages.stop}
          </button>
        )
      }
    >
      <div className={setupText.centred}>
        <h2 className={setupText.headline} data-key="cloud_restore_progress" role="status">
          {headline}
        </h2>
        <div className={styles.bar}>
          <ProgressBar value={isAtData || total === 0 ? null : done / total} label={headline} />
        </div>
        {!isAtData && (
          <div className={styles.wallet}>
            {displayName !== null && coin && (
              <SettingsSection>
                <BackupRow
                  leading={<CoinTile coin={coin} coinName={coin.name} />}
                  title={displayName}
                  caption={coin.displayName}
                />
              </SettingsSection>
            )}
          </div>
        )}
        <StepNote text={isAtData ? CloudRestoreMessages.keepOpenToTheEnd : keepOpen} />
      </div>
    </StepFrame>
  );
}
