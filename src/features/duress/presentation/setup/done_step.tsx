/*
 * Tells that the duress mode is on and what to do next. The tips on practising and on funding the
 * decoys are fixed, while the one on public funding and the one on the cloud backup depend on the
 * properties. Nothing is left to decide here, so the single button just calls onDone.
 */
import type { CloudProvider } from '#/core/backup/transport/cloud_provider';
import { providerName } from '#/core/backup/transport/provider_name';
import { ZareriCtaButton } from '#/design_system/controls/zareri_cta_button';
import {
  CheckCircleFilledIcon,
  CloudIcon,
  GlobeIcon,
  LockIcon,
  SavingsIcon,
} from '#/design_system/icons/icons';
import { StepFrame } from '#/design_system/steps/step_frame';
import styles from '#/design_system/steps/step_text.module.css';
import { SettingsSection } from '#/design_system/surfaces/settings_section';
import { DuressMessages } from '#/l10n/duress_messages';
import { DuressSetupMessages } from '#/l10n/duress_setup_messages';
import { DuressTip } from '../parts/duress_tip';

interface DoneStepProps {
  /**
   * After a creation this is the number of wallets picked, and after turning on again the number
   * of decoys found when the setup was loaded.
   */
  readonly decoyCount: number;
  /** On one of the new decoys' chains anybody can see who pays whom. */
  readonly isFundingPublic: boolean;
  /**
   * Null leaves the backup tip out; otherwise the provider's name goes into its text.
   */
  readonly backupProvider: CloudProvider | null;
  readonly onDone: () => void;
}

/**
 * StepFrame gets no onBack, since the cubit has no way back from a finished setup. If the person
 * still goes back, the page treats it like onDone.
 */
export function DoneStep({ decoyCount, isFundingPublic, backupProvider, onDone }: DoneStepProps) {
  return (
    <StepFrame
      title={DuressMessages.duressMode}
      actions={
        <ZareriCtaButton label={DuressSetupMessages.done} viewKey="duress_done_cta" onPressed={onDone} />
      }
    >
      <div className={styles.centred}>
        <span className={styles.done}>
          <CheckCircleFilledIcon size={64} />
        </span>
        <h2 className={styles.headline}>{DuressMessages.on}</h2>
        <p className={styles.text}>{DuressMessages.duressDoneBody(decoyCount)}</p>
      </div>
      <SettingsSection>
        <DuressTip
          icon={LockIcon}
          title={DuressSetupMessages.practise}
          body={DuressSetupMessages.practiseBody}
        />
        <DuressTip
          icon={SavingsIcon}
          title={DuressSetupMessages.fundDecoys}
          body={DuressSetupMessages.fundDecoysBody}
        />
        {isFundingPublic && (
          <DuressTip
            icon={GlobeIcon}
            title={DuressSetupMessages.fundFromExchange}
            body={DuressSetupMessages.fundFromExchangeBody}
            viewKey="duress_tip_traceable"
          />
        )}
        {backupProvider && (
          <DuressTip
            icon={CloudIcon}
            title={DuressMessages.cloudBackupTip}
            body={DuressMessages.duressTipCloudBackupBody(providerName(backupProvider))}
            viewKey="duress_tip_cloud_backup"
          />
        )}
      </SettingsSection>
    </StepFrame>
  );
}
