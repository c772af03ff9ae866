/*
 * Lets a pull on the scrolled content start a refresh and shows its progress in a circle. While
 * the finger moves, the circle is changed directly in the DOM, without a render. A release far
 * enough down sets the state, which swaps the icon for a turning circle and stops listening until
 * the refresh has ended.
 */
import { type ReactNode, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import type { DragTarget } from '#/toolkit/overlays/drag_gesture';
import { listenForSheetDrag } from '#/toolkit/overlays/sheet_drag';
import { RefreshIcon } from '../icons/icons';
import { ProgressCircle } from '../views/progress_circle';
import styles from './pull_to_refresh.module.css';

interface PullToRefreshProps {
  /** The circle turns until this has ended. */
  readonly onRefresh: () => Promise<void>;
  /** What scrolls. */
  readonly children: ReactNode;
}

/** How far a finger has to pull. */
const enoughPx = 110;

/** Pulling down what is scrolled to its top reads it anew. */
export function PullToRefresh({ onRefresh, children }: PullToRefreshProps) {
  const area = useRef<HTMLDivElement>(null);
  const circle = useRef<HTMLDivElement>(null);
  const [isRefreshing, setIsRefreshing] = useState(false);

  const refresh = useEffectEvent(async () => {
    setIsRefreshing(true);
    try {
      await onRefresh();
    } finally {
      // Runs after a failure too, or the circle would turn on and no further pull would be heard.
      setIsRefreshing(false);
    }
  });

  // Runs again whenever a refresh starts or ends: the start takes the listener away, the end sets
  // up a new one with nothing pulled.
  useLayoutEffect(() => {
    if (isRefreshing || !area.current) {
      return;
    }
    let pulled = 0;
    const pull = (offset: number) => {
      pulled = offset;
      // The share stops at 1: 55 pixels give 0.5, and both 110 and 200 give 1.
      circle.current?.style.setProperty('--pulled', `${Math.min(offset / enoughPx, 1)}`);
      circle.current?.toggleAttribute('data-held', offset > 0);
    };
    const circleFollows: DragTarget = {
      grab: () => 0,
      move: pull,
      release: () => {
        // Has to be read before the circle is put back, as that sets the distance to 0.
        const isEnough = pulled >= enoughPx;
        pull(0);
        if (isEnough) {
          void refresh();
        }
      },
    };
    return listenForSheetDrag(area.current, circleFollows, { wholeByMouse: true });
  }, [isRefreshing]);

  return (
    <div ref={area} className={styles.area}>
      {children}
      <div ref={circle} className={styles.circle} data-refreshing={isRefreshing} aria-hidden={!isRefreshing}>
        {isRefreshing ? <ProgressCircle size={22} thickness={3} /> : <RefreshIcon size={20} />}
      </div>
    </div>
  );
}
