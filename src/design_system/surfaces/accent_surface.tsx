/*
 * Draws a surface in one of two colour sets, as a plain block or, when given `onTap`, as a single
 * button. Both forms share one set of attributes, so they differ in behaviour and not in styling
 * hooks.
 */
import type { CSSProperties, ReactNode, Ref } from 'react';
import { tint } from '../theme/tint';
import styles from './accent_surface.module.css';

interface AccentSurfaceProps {
  /** Of the button. */
  readonly ref?: Ref<HTMLButtonElement>;
  readonly variant: 'card' | 'row';
  readonly padding: CSSProperties['padding'];
  /** Makes the whole surface a button. */
  readonly onTap?: () => void;
  /** Whether it is the chosen one of several such buttons. */
  readonly isChosen?: boolean;
  readonly viewKey?: string;
  readonly children: ReactNode;
}

const border = tint(0x66285aa0);
const tints = {
  card: { '--surface-top': tint(0xb30c182e), '--surface-bottom': tint(0xd9070e1e), borderColor: border },
  row: { '--surface-top': tint(0xd90a162c), '--surface-bottom': tint(0xeb060e1e), borderColor: border },
};

export function AccentSurface({
  ref,
  variant,
  padding,
  onTap,
  isChosen,
  viewKey,
  children,
}: AccentSurfaceProps) {
  // Spread into either element below; what belongs to a button alone is kept out of it.
  const surface = {
    className: styles.surface,
    style: { ...tints[variant], padding },
    'data-variant': variant,
    'data-key': viewKey,
  };
  if (!onTap) {
    return <div {...surface}>{children}</div>;
  }
  // When `isChosen` is left out, React omits `aria-pressed`, and this is announced as a plain
  // button rather than a toggle.
  return (
    <button ref={ref} type="button" {...surface} aria-pressed={isChosen} data-ripple onClick={onTap}>
      {children}
    </button>
  );
}
