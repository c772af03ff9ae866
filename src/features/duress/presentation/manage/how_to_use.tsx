/*
 * Explains the use of duress mode as a list of tips. Most of the texts are fixed; the biometric
 * tip is worded for the kind of sensor, and a tip about the cloud backup is added when there is a
 * provider. It takes no input and reports nothing back.
 */
import type { CloudProvider } from '#/core/backup/transport/cloud_provider';
import { providerName } from '#/core/backup/transport/provider_name';
import type { BiometricKind } from '#/core/security/biometric_auth';
import { CloudIcon, FaceIcon, LockIcon, RepeatIcon, ShieldIcon } from '#/design_system/icons/icons';
import { SettingsSection } from '#/design_system/surfaces/settings_section';
import { DuressMessages } from '#/l10n/duress_messages';
import { duressBiometricName, duressSentenceStart } from '../parts/duress_biometric_name';
import { DuressTip } from '../parts/duress_tip';

interface HowToUseProps {
  /**
   * The biometric tip is rendered for every kind, 'none' included, so duressBiometricName has to
   * give a usable name for that as well.
   */
  readonly biometricKind: BiometricKind;
  /**
   * Null leaves the cloud tip out. Otherwise the provider's display name is put into the tip's
   * text.
   */
  readonly backupProvider: CloudProvider | null;
}

export function HowToUse({ biometricKind, backupProvider }: HowToUseProps) {
  // Stands alone as the tip's title and is also handed to the body text, so both use the same form
  // of the name, the one meant for the start of a sentence.
  const biometrics = duressSentenceStart(duressBiometricName(biometricKind));
  return (
    <>
      <h2 className="title-large">{DuressMessages.howTo}</h2>
      <SettingsSection>
        <DuressTip icon={ShieldIcon} title={DuressMessages.howForced} body={DuressMessages.howForcedBody} />
        <DuressTip icon={LockIcon} title={DuressMessages.howBack} body={DuressMessages.howBackBody} />
        <DuressTip icon={FaceIcon} title={biometrics} body={DuressMessages.duressHowFaceBody(biometrics)} />
        <DuressTip
          icon={RepeatIcon}
          title={DuressMessages.howPractise}
          body={DuressMessages.howPractiseBody}
        />
        {backupProvider && (
          <DuressTip
            icon={CloudIcon}
            title={DuressMessages.cloudBackupTip}
            body={DuressMessages.duressTipCloudBackupBody(providerName(backupProvider))}
            viewKey="duress_how_cloud_backup"
          />
        )}
      </SettingsSection>
    </>
  );
}
