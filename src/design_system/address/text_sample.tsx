/*
 * Renders an empty span whose texts and font choice travel only as data attributes. The ref sits
 * on the inner span because useTextRoom observes its width and builds the TextRuler from its
 * computed style.
 */
import type { Ref } from 'react';
import styles from './address.module.css';

interface TextSampleProps {
  readonly ref: Ref<HTMLSpanElement>;
  readonly plain: string;
  readonly emphasised?: string;
  readonly isMonospaced?: boolean;
}

/** Unseen and without height: a whole address on one line, for `useTextRoom`. */
export function TextSample({ ref, plain, emphasised, isMonospaced = false }: TextSampleProps) {
  return (
    <span className={styles.measures} aria-hidden="true">
      <span
        ref={ref}
        className={styles.sample}
        data-plain={plain}
        data-emphasised={emphasised}
        data-monospaced={isMonospaced}
      />
    </span>
  );
}
