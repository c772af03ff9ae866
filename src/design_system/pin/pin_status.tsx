import { useState } from 'react';
import type { PinCooldown } from '#/core/security/pin_cooldown';
import styles from './pin_status.module.css';

interface PinStatusProps {
  readonly text: string;
  /** While it runs, it is what matters. */
  readonly cooldown: PinCooldown | null;
}

/** What a screen reader says when something changes. */
export function PinStatus({ text, cooldown }: PinStatusProps) {
  return (
    <p className={styles.status} role="status">
      {cooldown?.isActive ? <Pause key={cooldown.deadline} cooldown={cooldown} /> : text}
    </p>
  );
}

/** Said once, not anew with each second. */
function Pause({ cooldown }: { cooldown: PinCooldown }) {
  const [text] = useState(() => cooldown.message);
  return text;
}
