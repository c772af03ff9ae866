import type { Icon } from '#/design_system/icons/create_icon';
import { GlassCard } from '#/design_system/surfaces/glass_card';
import styles from './note_card.module.css';

/** Says why something that one might look for isn't there. */
export function NoteCard({ icon: NoteIcon, text }: { icon: Icon; text: string }) {
  return (
    <GlassCard>
      <div className={styles.note}>
        <span className={styles.icon}>
          <NoteIcon size={24} />
        </span>
        <p className={styles.text}>{text}</p>
      </div>
    </GlassCard>
  );
}
