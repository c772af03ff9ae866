import { useId } from 'react';
import { showInvisible } from './show_invisible';
import styles from './stranger_text.module.css';

/** A text that a page has chosen, whole, in a box of its own: nobody takes it for the wallet's words. */
export function StrangerText({ label, text, viewKey }: { label: string; text: string; viewKey?: string }) {
  const id = useId();
  return (
    <section className={styles.section} aria-labelledby={id}>
      <h3 id={id} className={styles.label}>
        {label}
      </h3>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: keys scroll it */}
      <div className={styles.text} dir="auto" tabIndex={0} data-key={viewKey}>
        {showInvisible(text)}
      </div>
    </section>
  );
}
