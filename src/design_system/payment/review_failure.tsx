import { useEffect, useRef } from 'react';
import styles from './review_failure.module.css';

interface ReviewFailureProps {
  readonly text: string;
  readonly viewKey: string;
}

/** Why a reviewed payment didn't leave. Comes into sight by itself: it stands below all that the review tells. */
export function ReviewFailure({ text, viewKey }: ReviewFailureProps) {
  const paragraph = useRef<HTMLParagraphElement>(null);
  useEffect(() => {
    paragraph.current?.scrollIntoView({ block: 'nearest', behavior: 'smooth' });
  }, []);
  return (
    <p ref={paragraph} className={styles.failure} role="alert" data-key={viewKey}>
      {text}
    </p>
  );
}
