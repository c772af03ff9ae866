import { useEffect, useRef } from 'react';
import styles from './send_review_view.module.css';

/** Comes into sight by itself: it stands below all that the review tells. */
export function ReviewFailure({ text }: { text: string }) {
  const paragraph = useRef<HTMLParagraphElement>(null);
  useEffect(() => paragraph.current?.scrollIntoView({ block: 'nearest', behavior: 'smooth' }), []);
  return (
    <p ref={paragraph} className={styles.failure} role="alert" data-key="send_review_failure">
      {text}
    </p>
  );
}
