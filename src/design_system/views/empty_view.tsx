import { GlassButton } from '../controls/glass_button';
import type { Icon } from '../icons/create_icon';
import { Placeholder } from './placeholder';

interface EmptyViewProps {
  readonly title: string;
  readonly icon: Icon;
  readonly message: string;
  readonly actionLabel: string;
  readonly onAction: () => void;
}

/** There is nothing to show yet, and one thing to do about it. */
export function EmptyView({ actionLabel, onAction, ...placeholder }: EmptyViewProps) {
  return (
    <Placeholder {...placeholder}>
      <GlassButton label={actionLabel} variant="secondary" onPressed={onAction} />
    </Placeholder>
  );
}
