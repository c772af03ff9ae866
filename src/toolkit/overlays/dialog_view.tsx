/*
 * Draws a modal dialog over a shaded barrier and moves both with the phases of their route. Each
 * phase ends when both motions have resolved, so a closing route stays until barrier and dialog
 * have gone.
 */
import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { easeOutCubic, type Motion, moveIn, moveOut } from '../navigation/motion';
import { useRouteMotion } from '../navigation/use_route_motion';
import styles from './dialog_view.module.css';
import { ModalBarrier } from './modal_barrier';

/**
 * Used on the way in only: the dialog settles from 106% to its full size. On the way out it just
 * fades, like the barrier.
 */
const enter: Motion = {
  away: { transform: 'scale(1.06)', opacity: 0 },
  duration: 200,
  easing: easeOutCubic,
};
const fade: Motion = { away: { opacity: 0 }, duration: 140, easing: 'linear' };

interface DialogViewProps {
  readonly label: string;
  readonly dismissible: boolean;
  readonly children: ReactNode;
}

export function DialogView({ label, dismissible, children }: DialogViewProps) {
  const barrier = useRef<HTMLDivElement>(null);
  const dialog = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    // The focus may begin in a field below the texts, and a screen reader would say that one alone.
    const texts = [...(dialog.current?.querySelectorAll('p') ?? [])].map((text) => text.textContent);
    // A paragraph that equals the label is left out, as it would be said twice.
    dialog.current?.setAttribute('aria-description', texts.filter((text) => text !== label).join(' '));
  }, [label]);
  useRouteMotion(
    () => Promise.all([moveIn(barrier.current, fade), moveIn(dialog.current, enter)]),
    () => Promise.all([moveOut(barrier.current, fade), moveOut(dialog.current, fade)]),
  );
  return (
    <>
      <ModalBarrier ref={barrier} dismissible={dismissible} shade={0.6} />
      <div className={styles.area}>
        <div
          ref={dialog}
          className={styles.dialog}
          role="dialog"
          aria-modal="true"
          aria-label={label}
          tabIndex={-1}
          data-takes-focus
        >
          {children}
        </div>
      </div>
    </>
  );
}
