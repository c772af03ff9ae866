import { useEffect, useRef, useState } from 'react';
import { useCopy } from '#/design_system/controls/use_copy';
import { SendMessages } from '#/l10n/send_messages';
import styles from './hash_line.module.css';
import { SendCopyButton } from './send_copy_button';

interface HashLineProps {
  readonly hash: string;
}

const longestWhole = 24;
const endLength = 8;
const copiedMs = 1_800;

/** The hash of a transaction: short until somebody taps it, and to copy. */
export function HashLine({ hash }: HashLineProps) {
  const area = useRef<HTMLDivElement>(null);
  const [isExpanded, setIsExpanded] = useState(false);
  const { isCopied, copy } = useCopy(copiedMs);
  useEffect(() => {
    if (isExpanded) {
      area.current?.scrollIntoView({ block: 'nearest', behavior: 'smooth' });
    }
  }, [isExpanded]);
  const whole = (
    <span className={styles.whole} translate="no">
      {hash}
    </span>
  );
  return (
    <div ref={area} className={styles.area} data-key="send_success_hash">
      <div className={styles.line} data-expanded={isExpanded}>
        {hash.length <= longestWhole ? (
          <span className={styles.hash}>{whole}</span>
        ) : (
          <button
            type="button"
            className={styles.hash}
            aria-expanded={isExpanded}
            onClick={() => setIsExpanded(!isExpanded)}
          >
            {isExpanded ? whole : <ShortHash hash={hash} />}
          </button>
        )}
        <SendCopyButton
          isCopied={isCopied}
          of={`…${hash.slice(-endLength)}`}
          onPressed={({ currentTarget }) => copy(currentTarget, hash, SendMessages.txHashCopied)}
        />
      </div>
    </div>
  );
}

function ShortHash({ hash }: { hash: string }) {
  return (
    <span className={styles.short} translate="no">
      <span className={styles.start}>{hash.slice(0, 14)}</span>
      <span>…{hash.slice(-endLength)}</span>
    </span>
  );
}
