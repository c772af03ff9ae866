import type { ReactNode } from 'react';
import { ChevronDownIcon } from '#/design_system/icons/icons';
import { ScaleDown } from '#/design_system/layout/scale_down';
import { SendDockHalf } from '#/design_system/payment/send_dock_half';
import styles from './dock_choice.module.css';

interface DockChoiceProps {
  /** For those who hear it: what is chosen here, and how it stands. */
  readonly label: string;
  readonly value: string;
  readonly picture?: ReactNode;
  readonly title: string;
  readonly detail: string;
  /** There is something to choose from. */
  readonly hasChoice: boolean;
  /** Left out: not now. */
  readonly onTap?: () => void;
  readonly viewKey: string;
}

/** Half of the dock: two lines about the payment, and a button where the user can choose. */
export function DockChoice({
  label,
  value,
  picture,
  title,
  detail,
  hasChoice,
  onTap,
  viewKey,
}: DockChoiceProps) {
  const content = (
    <SendDockHalf>
      {/* New ones each time: in the middle, longer texts begin further left, and nothing is to move. */}
      <span key={`${title} ${detail}`} className={styles.content}>
        {picture}
        <span className={styles.lines}>
          <span className={styles.title}>
            <ScaleDown>
              <bdi className={styles.text}>{title}</bdi>
            </ScaleDown>
            {hasChoice && <ChevronDownIcon size={16} className={styles.chevron} />}
          </span>{' '}
          {detail && (
            <span className={styles.detail}>
              <ScaleDown>
                <bdi className={styles.text}>{detail}</bdi>
              </ScaleDown>
            </span>
          )}
        </span>
      </span>
    </SendDockHalf>
  );
  const spoken = `${label}: ${value}`;
  return hasChoice ? (
    <button
      type="button"
      className={styles.choice}
      disabled={!onTap}
      aria-description={spoken}
      data-key={viewKey}
      data-ripple
      onClick={onTap}
    >
      {content}
    </button>
  ) : (
    // biome-ignore lint/a11y/useSemanticElements: It groups no fields.
    <div className={styles.choice} role="group" aria-label={spoken} data-key={viewKey}>
      {content}
    </div>
  );
}
