/*
 * Draws a decorative @ whose font is half the avatar's width.
 */
import styles from './at_avatar.module.css';

export function AtAvatar({ size }: { size: number }) {
  return (
    <span className={styles.avatar} style={{ width: size, fontSize: size / 2 }} aria-hidden="true">
      @
    </span>
  );
}
