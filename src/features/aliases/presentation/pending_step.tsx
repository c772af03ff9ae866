/*
 * Shows a large spinner while the registration of the alias is pending, with a warning to keep the
 * app open. It passes no action to ToldStep, so the step has no button.
 */
import { WarningIcon } from '#/design_system/icons/icons';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { AliasMessages } from '#/l10n/alias_messages';
import { Notice } from './notice';
import { ToldStep } from './told_step';

export function PendingStep({ alias }: { alias: string }) {
  return (
    <ToldStep
      picture={<ProgressCircle size={72} thickness={5} />}
      title={AliasMessages.aliasPendingTitle(alias)}
      body={AliasMessages.pendingBody}
      notice={<Notice icon={WarningIcon} tone="warning" text={AliasMessages.keepAppOpen} />}
    />
  );
}
