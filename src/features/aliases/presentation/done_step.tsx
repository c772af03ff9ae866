/*
 * Tells that the alias is registered, through ToldStep with a success badge and one button that
 * calls onDone. The alias comes without its @, which is added here once for both title and body.
 */
import { CheckIcon } from '#/design_system/icons/icons';
import { IconBadge } from '#/design_system/surfaces/icon_badge';
import { AliasMessages } from '#/l10n/alias_messages';
import { PillButton } from './pill_button';
import { ToldStep } from './told_step';

export function DoneStep({ alias, onDone }: { alias: string; onDone: () => void }) {
  const handle = `@${alias}`;
  return (
    <ToldStep
      picture={<IconBadge isLarge icon={CheckIcon} color="var(--success)" viewKey="alias_done_badge" />}
      title={AliasMessages.aliasDoneTitle(handle)}
      body={AliasMessages.aliasDoneBody(handle)}
      action={<PillButton label={AliasMessages.done} viewKey="alias_done" onPressed={onDone} />}
    />
  );
}
