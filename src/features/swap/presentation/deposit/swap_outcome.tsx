/*
 * Shows the end of a swap as a badge, a title and a sentence, with icon and colour both following
 * isOk.
 */
import { CheckIcon, CloseIcon } from '#/design_system/icons/icons';
import { IconBadge } from '#/design_system/surfaces/icon_badge';
import { useStepFocus } from '#/toolkit/navigation/use_step_focus';
import styles from './swap_outcome.module.css';

interface SwapOutcomeProps {
  readonly isOk: boolean;
  readonly title: string;
  readonly body: string;
}

/** How it went. */
export function SwapOutcome({ isOk, title, body }: SwapOutcomeProps) {
  // The heading is the target for focus. Its tabIndex of -1 lets code focus it while the Tab key
  // passes it by.
  const heading = useStepFocus();
  return (
    <div className={styles.outcome}>
      <IconBadge
        isLarge
        icon={isOk ? CheckIcon : CloseIcon}
        color={isOk ? 'var(--success)' : 'var(--error)'}
        viewKey="swap_outcome_badge"
      />
      <h2 ref={heading} className={styles.title} tabIndex={-1} data-key="swap_outcome_title">
        {title}
      </h2>
      <p className={styles.body}>{body}</p>
    </div>
  );
}
