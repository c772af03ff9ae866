/*
 * Tells that the outcome of a registration isn't known, with a warning badge and the message as
 * its body. The message comes from the caller, unlike the fixed texts of the other told steps, and
 * the one button just calls onDone.
 */
import { WarningIcon } from '#/design_system/icons/icons';
import { IconBadge } from '#/design_system/surfaces/icon_badge';
import { AliasMessages } from '#/l10n/alias_messages';
import { PillButton } from './pill_button';
import { ToldStep } from './told_step';

interface UnclearStepProps {
  readonly alias: string;
  readonly message: string;
  readonly onDone: () => void;
}

/** Offers no other try: the alias may be paid for. */
export function UnclearStep({ alias, message, onDone }: UnclearStepProps) {
  return (
    <ToldStep
      picture={<IconBadge isLarge icon={WarningIcon} color="var(--warning)" viewKey="alias_unclear_badge" />}
      title={AliasMessages.unclearTitle(`@${alias}`)}
      body={message}
      action={<PillButton label={AliasMessages.done} viewKey="alias_unclear_done" onPressed={onDone} />}
    />
  );
}
