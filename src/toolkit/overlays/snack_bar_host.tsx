import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import type { Cancel } from '../cancel';
import { type Motion, moveIn, moveOut } from '../navigation/motion';
import { opensKeyboard } from '../navigation/use_layer_focus';
import { useRouter } from '../navigation/use_router';
import { useListenable } from '../use_listenable';
import styles from './snack_bar_host.module.css';
import { type SnackBar, type SnackBars, snackBarExitMs } from './snack_bars';

/** Where snack bars show. Place it once, inside the root view. */
export function SnackBarHost({ snackBars }: { snackBars: SnackBars }) {
  const bar = useListenable(snackBars, ({ current }) => current);
  const isLeaving = useListenable(snackBars, (bars) => bars.isLeaving);
  const top = useListenable(useRouter(), ({ routes }) => routes.at(-1)?.spec.kind);
  const isInFront = useIsInFront(bar, top !== 'page');
  return (
    <div
      className={styles.host}
      role="status"
      data-in-front={isInFront}
      // Whatever has opened above it since has the user's attention.
      inert={top !== 'page' && !isInFront}
    >
      {bar && (
        <SnackBarView
          key={bar.id}
          bar={bar}
          isInFront={isInFront}
          isLeaving={isLeaving}
          isBlocked={isLeaving || top === 'barrier'}
          onHide={() => snackBars.hideCurrent()}
          onFocus={() => snackBars.hold()}
        />
      )}
    </div>
  );
}

/** What is said while an overlay is open belongs in front of it, and stays there when that closes. */
function useIsInFront(bar: SnackBar | null, isOverlayOpen: boolean): boolean {
  const [place, setPlace] = useState({ bar, isInFront: false });
  if (bar && place.bar !== bar) {
    setPlace({ bar, isInFront: isOverlayOpen });
  }
  return place.isInFront;
}

interface SnackBarViewProps {
  readonly bar: SnackBar;
  readonly isInFront: boolean;
  readonly isLeaving: boolean;
  readonly isBlocked: boolean;
  readonly onHide: () => void;
  /** Answers what ends with the focus. */
  readonly onFocus: () => Cancel;
}

function SnackBarView({ bar, isInFront, isLeaving, isBlocked, onHide, onFocus }: SnackBarViewProps) {
  const element = useRef<HTMLDivElement>(null);
  /** Where the focus was before it came here. */
  const before = useRef<Element | null>(null);
  const release = useRef<Cancel>(() => {});
  const button = useRef<HTMLButtonElement>(null);
  const isNextStop = useRef(false);
  // Tab leads to it first, and then on from where it was: at the end of a long page nobody would reach it in time. Whoever
  // does something else before goes on with that.
  useEffect(() => {
    if (!bar.action) {
      return;
    }
    const ending = new AbortController();
    const onKeyDown = (event: KeyboardEvent) => {
      if (/^(Shift|Control|Alt|Meta)$/.test(event.key)) {
        return;
      }
      ending.abort();
      const { current: next } = button;
      if (event.key === 'Tab' && !event.shiftKey && next?.matches(':enabled:not([inert] *, :focus)')) {
        event.preventDefault();
        next.focus();
        isNextStop.current = true;
      }
    };
    window.addEventListener('keydown', onKeyDown, { signal: ending.signal });
    return () => ending.abort();
  }, [bar]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: it moves when it comes and when it goes.
  useLayoutEffect(() => {
    const motion: Motion = {
      away: { transform: `translateY(${isInFront ? -24 : 24}px)`, opacity: 0 },
      duration: snackBarExitMs,
      easing: 'ease-out',
    };
    void (isLeaving ? moveOut : moveIn)(element.current, motion);
    const { current: last } = before;
    if (isLeaving && last instanceof HTMLElement && !opensKeyboard(last)) {
      last.focus({ preventScroll: true });
    }
  }, [isLeaving]);

  const { action } = bar;
  return (
    <div ref={element} className={styles.bar} data-key="snack_bar">
      <span className={styles.message}>{bar.message}</span>
      {action && (
        <button
          ref={button}
          type="button"
          className={styles.action}
          disabled={isBlocked}
          onFocus={({ relatedTarget }) => {
            before.current = relatedTarget;
            release.current = onFocus();
          }}
          onBlur={() => {
            before.current = null;
            isNextStop.current = false;
            release.current();
          }}
          onKeyDown={(event) => {
            const { current: last } = before;
            if (event.key === 'Tab' && isNextStop.current && last instanceof HTMLElement) {
              last.focus({ preventScroll: true }); // From there the key itself goes on.
              if (event.shiftKey) {
                event.preventDefault();
              }
            }
          }}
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
