import { type ReactNode, useRef } from 'react';
import { type Motion, moveIn, moveOut } from '../navigation/motion';
import { useRoute, useRoutePhase } from '../navigation/use_route';
import { useRouteMotion } from '../navigation/use_route_motion';
import styles from './dialog_view.module.css';
import { ModalBarrier } from './modal_barrier';
import type { DialogOptions } from './show_dialog';

const fade: Motion = { keyframes: [{ opacity: 0 }], duration: 200, easing: 'ease-out' };

export function DialogView({ options, children }: { options: DialogOptions; children: ReactNode }) {
  const { label, dismissible = true, barrierColor, enter = fade, exit = fade } = options;
  const barrier = useRef<HTMLDivElement>(null);
  const dialog = useRef<HTMLDivElement>(null);

  const run = async (move: typeof moveIn, motion: Motion) => {
    if (barrier.current && dialog.current) {
      void move(barrier.current, { ...fade, duration: motion.duration });
      await move(dialog.current, motion);
    }
  };
  useRouteMotion(
    useRoute(),
    useRoutePhase(),
    () => run(moveIn, enter),
    () => run(moveOut, exit),
  );

  return (
    <>
      <ModalBarrier ref={barrier} dismissible={dismissible} color={barrierColor} />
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
