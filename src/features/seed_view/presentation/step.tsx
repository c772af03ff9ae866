import { type ReactNode, useLayoutEffect, useRef } from 'react';
import styles from './step.module.css';

/** A step on the way to the secrets, from its heading on. Fills its parent and scrolls. */
export function Step({ title, children }: { title: string; children: ReactNode }) {
  const heading = useRef<HTMLHeadingElement>(null);
  useLayoutEffect(() => {
    // What had the focus went with the step before; this one is read out from its top.
    if (document.activeElement?.contains(heading.current)) {
      heading.current?.focus({ preventScroll: true });
    }
  }, []);
  return (
    <div className={styles.step}>
      <h1 ref={heading} className={styles.title} tabIndex={-1} data-takes-focus>
        {title}
      </h1>
      {children}
    </div>
  );
}
