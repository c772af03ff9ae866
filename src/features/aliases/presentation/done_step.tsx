import { CheckIcon } from '#/design_system/icons/icons';
import { AliasMessages } from '#/l10n/alias_messages';
import { PillButton } from './pill_button';
import { StepBadge } from './step_badge';
import { ToldStep } from './told_step';

export function DoneStep({ alias, onDone }: { alias: string; onDone: () => void }) {
  const handle = `@${alias}`;
  return (
    <ToldStep
      picture={<StepBadge icon={CheckIcon} color="#22b07d" viewKey="alias_done_badge" />}
      title={AliasMessages.aliasDoneTitle(handle)}
      body={AliasMessages.aliasDoneBody(handle)}
      action={<PillButton label={AliasMessages.done} viewKey="alias_done" onPressed={onDone} />}
    />
  );
}
