import type { ReactNode } from 'react';

interface KeepsTypingProps {
  /** True when left out. */
  readonly isOn?: boolean;
  readonly children: ReactNode;
}

/**
 * For controls beside a text field. Pressed, they would take its focus first: then the keyboard goes, the layout jumps,
 * and the finger is lifted over something else.
 */
export function KeepsTyping({ isOn = true, children }: KeepsTypingProps) {
  return (
    <div
      role="presentation"
      style={{ display: 'contents' }}
      onMouseDownCapture={isOn ? (event) => event.preventDefault() : undefined}
    >
      {children}
    </div>
  );
}
