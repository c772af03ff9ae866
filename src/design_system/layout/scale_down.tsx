import { type ReactNode, useRef } from 'react';
import styles from './scale_down.module.css';
import { useSizes } from './use_sizes';

/** Keeps its content on one line: where that is too wide it is drawn smaller, never larger. */
export function ScaleDown({ children }: { children: ReactNode }) {
  const area = useRef<HTMLSpanElement>(null);
  useSizes(area, (element) => {
    const [room, content] = element.children;
    if (room instanceof HTMLElement && content instanceof HTMLElement) {
      content.style.scale = `${Math.min(1, room.clientWidth / content.offsetWidth)}`;
    }
  });
  return (
    <span ref={area} className={styles.area}>
      <span className={styles.room} />
      <span className={styles.content}>{children}</span>
    </span>
  );
}
