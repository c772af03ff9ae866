import { useLayoutEffect, useRef } from 'react';
import { type Motion, moveIn, moveOut } from '../navigation/motion';
import { useRouter } from '../navigation/use_router';
import { useListenable } from '../use_listenable';
import styles from './snack_bar_host.module.css';
import { type SnackBar, type SnackBars, snackBarExitMs } from './snack_bars';

const motion: Motion = {
  away: { transform: 'translateY(24px)', opacity: 0 },
  duration: snackBarExitMs,
  easing: 'ease-out',
};

/** Where snack bars show. Place it once, after the root view. */
export function SnackBarHost({ snackBars }: { snackBars: SnackBars }) {
  const bar = useListenable(snackBars, ({ current }) => current);
  const isLeaving = useListenable(snackBars, (bars) => bars.isLeaving);
  return (
    <div className={styles.host} role="status">
      {bar && (
        <SnackBarView key={bar.id} bar={bar} isLeaving={isLeaving} onHide={() => snackBars.hideCurrent()} />
      )}
    </div>
  );
}

interface SnackBarViewProps {
  readonly bar: SnackBar;
  readonly isLeaving: boolean;
  readonly onHide: () => void;
}

function SnackBarView({ bar, isLeaving, onHide }: SnackBarViewProps) {
  const element = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const move = isLeaving ? moveOut : moveIn;
    void move(element.current, motion);
  }, [isLeaving]);

  const isBlocked = useListenable(useRouter(), ({ routes }) => routes.at(-1)?.spec.kind === 'barrier');
  const { action } = bar;
  return (
    <div ref={element} className={styles.bar} data-key="snack_bar">
      <span className={styles.message}>{bar.message}</span>
      {action && (
        <button
          type="button"
          className={styles.action}
          disabled={isLeaving || isBlocked}
          onClick={() => {
            onHide();
            action.onPressed();
          }}
        >
          {action.label}
        </button>
      )}
    </div>
  );
}
