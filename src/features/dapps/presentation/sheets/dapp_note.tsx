import type { Icon } from '#/design_system/icons/create_icon';
import styles from './dapp_note.module.css';

interface DappNoteProps {
  readonly text: string;
  readonly icon?: Icon;
  readonly viewKey?: string;
}

/** Something that people may want to know, and nothing to be afraid of. */
export function DappNote({ text, icon: Icon, viewKey }: DappNoteProps) {
  return (
    <p className={styles.note} data-key={viewKey}>
      {Icon && <Icon size={18} className={styles.icon} />}
      {text}
    </p>
  );
}
