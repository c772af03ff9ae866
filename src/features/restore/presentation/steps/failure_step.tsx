/*
 * Renders the screen of a restore that failed: an icon, a heading and a sentence, with buttons to
 * retry and to leave. The failure alone picks the icon, while the wording can also depend on the
 * provider and on whether the backup came from a file. The component keeps no state of its own and
 * hands both actions to its caller.
 */
import type { CloudProvider } from '#/core/backup/transport/cloud_provider';
import { providerName } from '#/core/backup/transport/provider_name';
import { ZareriCtaButton } from '#/design_system/controls/zareri_cta_button';
import type { Icon } from '#/design_system/icons/create_icon';
import { CloudOffIcon, ErrorCircleIcon, SystemUpdateIcon, WifiOffIcon } from '#/design_system/icons/icons';
import { StepFrame } from '#/design_system/steps/step_frame';
import setupText from '#/design_system/steps/step_text.module.css';
import { CloudBackupMessages } from '#/l10n/cloud_backup_messages';
import { CloudRestoreMessages } from '#/l10n/cloud_restore_messages';
import { WalletMessages } from '#/l10n/wallet_messages';
import type { CloudRestoreFailure } from '../cloud_restore_failure';
import { RestoreMessage } from './restore_message';

interface FailureStepProps {
  readonly failure: CloudRestoreFailure;
  readonly provider: CloudProvider | null;
  readonly title: string;
  readonly fromFile: boolean;
  readonly onRetry: () => void;
  readonly onLeave: () => void;
}

/**
 * Partial on purpose of the lookup below: a failure without an entry, such as `wrongPassword`,
 * gets `ErrorCircleIcon`.
 */
const icons: Partial<Record<CloudRestoreFailure, Icon>> = {
  nothingFound: CloudOffIcon,
  needsNewerApp: SystemUpdateIcon,
  offline: WifiOffIcon,
  unreachable: CloudOffIcon,
};

export function FailureStep({ failure, provider, title, fromFile, onRetry, onLeave }: FailureStepProps) {
  // For `unsupported` the retry button is left out, so leaving is the one way on. The frame's back
  // action and the quiet button both call `onLeave`.
  const canRetry = failure !== 'unsupported';
  return (
    <StepFrame
      title={title}
      onBack={onLeave}
      actions={
        <>
          {canRetry && (
            <ZareriCtaButton
              label={CloudRestoreMessages.tryAgain}
              viewKey="cloud_restore_retry"
              onPressed={onRetry}
            />
          )}
          <button type="button" className={setupText.quiet} data-key="cloud_restore_leave" onClick={onLeave}>
            {CloudRestoreMessages.back}
          </button>
        </>
      }
    >
      <RestoreMessage
        icon={icons[failure] ?? ErrorCircleIcon}
        titleKey="cloud_restore_failure_title"
        {...failureText(failure, providerName(provider), fromFile)}
      />
    </StepFrame>
  );
}

const { failures } = CloudRestoreMessages;

/**
 * The heading is `failures.title` except for a missing cloud backup and for an app that is too
 * old. `nothingFound`, for example, gives `noBackup` and a sentence with the provider for the
 * cloud, but `title` and `emptyFile` for a file.
 */
function failureText(
  failure: CloudRestoreFailure,
  provider: string,
  fromFile: boolean,
): { readonly title: string; readonly text: string } {
  switch (failure) {
    case 'nothingFound':
      return fromFile
        ? { title: failures.title, text: failures.emptyFile }
        : {
            title: failures.noBackup,
            text: CloudRestoreMessages.cloudRestoreNothingFoundBody(provider),
          };
    case 'needsNewerApp':
      return { title: failures.updateApp, text: failures.needsNewerApp };
    case 'unreadable':
      return { title: failures.title, text: CloudRestoreMessages.cloudRestoreUnreadableBody(provider) };
    case 'unsupported':
      return { title: failures.title, text: CloudRestoreMessages.cloudRestoreUnsupportedBody(provider) };
    case 'noAccount':
      return { title: failures.title, text: CloudBackupMessages.cloudBackupErrorNoAccount(provider) };
    case 'diskFull':
      return { title: failures.title, text: WalletMessages.diskFull };
    case 'unreachable':
      return { title: failures.title, text: CloudBackupMessages.unreachable(provider) };
    case 'wrongPassword':
      return { title: failures.title, text: CloudBackupMessages.errors.wrongPassword };
    case 'restricted':
      return { title: failures.title, text: CloudBackupMessages.cloudBackupErrorRestricted(provider) };
    // What is left here, such as `offline`, must have its sentence in `failures` under its own
    // name. The cases above narrow the type, so with strict type checks a new failure without a
    // text doesn't compile.
    default:
      return { title: failures.title, text: failures[failure] };
  }
}
