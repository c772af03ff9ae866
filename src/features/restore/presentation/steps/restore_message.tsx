/*
 * Lays out an optional icon, a heading, an optional sentence and any further content, which
 * follows the sentence.
 */
import type { ReactNode } from 'react';
import type { Icon } from '#/design_system/icons/create_icon';
import styles from '#/design_system/steps/step_text.module.css';
import ownStyles from './restore_message.module.css';

interface RestoreMessageProps {
  readonly icon?: Icon;
  /**
   * Reaches the page only as `data-tone` on the icon, so it changes nothing when there is no icon.
   */
  readonly tone?: 'quiet' | 'done' | 'warning' | 'accent';
  readonly title: string;
  readonly titleKey?: string;
  readonly text?: string;
  readonly children?: ReactNode;
}

/** What a step has to say, in the middle of the screen. */
export function RestoreMessage({
  icon: MessageIcon,
  tone = 'quiet',
  title,
  titleKey,
  text,
  children,
}: RestoreMessageProps) {
  // An empty `text` is treated like a missing one and leaves no empty paragraph.
  return (
    <div className={styles.centred}>
      {MessageIcon && (
        <span className={ownStyles.icon} data-tone={tone}>
          <MessageIcon size={64} strokeWidth={1.5} />
        </span>
      )}
      <h2 className={styles.headline} data-key={titleKey}>
        {title}
      </h2>
      {text && <p className={styles.text}>{text}</p>}
      {children}
    </div>
  );
}
