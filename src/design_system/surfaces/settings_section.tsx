/*
 * Groups settings rows under an optional heading and hands the group its colours as CSS variables.
 * With a title, the section takes its accessible name from the heading.
 */
import { type ReactNode, useId } from 'react';
import { tint } from '../theme/tint';
import styles from './settings_section.module.css';

interface SettingsSectionProps {
  readonly title?: string;
  readonly borderColor?: string;
  /** The rows. */
  readonly children: ReactNode;
}

/**
 * A given `borderColor` replaces `--border` alone, because it is spread in after these.
 */
const tints = {
  '--top': tint(0x990c182e),
  '--bottom': tint(0xd1070e1e),
  '--border': tint(0x52285aa0),
  '--divider': tint(0x24325a96),
};

export function SettingsSection({ title, borderColor, children }: SettingsSectionProps) {
  // Unique to each section, so two with the same title don't share an id.
  const titleId = useId();
  return (
    <section aria-labelledby={title && titleId}>
      {title && (
        <h2 id={titleId} className={styles.title}>
          {title}
        </h2>
      )}
      <div className={styles.group} style={borderColor ? { ...tints, '--border': borderColor } : tints}>
        {children}
      </div>
    </section>
  );
}
