import styles from './spoken.module.css';

/** For screen readers alone: they say the text whenever it changes. */
export function Spoken({ text }: { text: string }) {
  return (
    <span className={styles.spoken} role="status">
      {text}
    </span>
  );
}
