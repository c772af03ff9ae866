import { type ReactNode, type RefObject, useLayoutEffect, useRef } from 'react';
import { flushSync } from 'react-dom';
import { coverScreen } from '#/toolkit/navigation/press_cover';
import { opensKeyboard } from '#/toolkit/navigation/use_layer_focus';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useRouter } from '#/toolkit/navigation/use_router';
import styles from './offline_gate.module.css';
import { OfflineView } from './offline_view';
import { useConnection } from './use_connection';

/** Of any page. */
const mostSteps = 5;

interface OfflineGateProps {
  /** The page has the app's tab bar below it, and no way back. */
  readonly overTabBar?: boolean;
  readonly children: ReactNode;
}

/** Covers a page that is of no use without a connection. When that is back, the page is as it was. */
export function OfflineGate({ overTabBar = false, children }: OfflineGateProps) {
  const router = useRouter();
  const route = useRoute();
  const { isOffline, isRetrying, retry } = useConnection();
  const gate = useRef<HTMLDivElement>(null);
  useFocusAbove(gate, isOffline);
  useCoverOnReturn(gate, isOffline);
  // A page goes back step by step, which nobody sees here. A payment that is on its way refuses each of them.
  const leave = () => {
    for (let step = 0; step < mostSteps && route.isTop; step += 1) {
      flushSync(() => void router.maybePop());
    }
  };
  return (
    <div ref={gate} className={styles.gate}>
      {isOffline && (
        <OfflineView
          retrying={isRetrying}
          onRetry={retry}
          onBack={route.canPop && !overTabBar ? leave : undefined}
          overTabBar={overTabBar}
        />
      )}
      <div className={styles.page} inert={isOffline}>
        {children}
      </div>
    </div>
  );
}

/** Who is on the page gets to what covers it and back, but no text field opens the on-screen keyboard by itself. */
function useFocusAbove(gate: RefObject<HTMLElement | null>, isCovered: boolean): void {
  useLayoutEffect(() => {
    const before = document.activeElement;
    if (!isCovered || !gate.current || !(gate.current.contains(before) || before?.contains(gate.current))) {
      return;
    }
    gate.current.querySelector<HTMLElement>('[data-takes-focus]')?.focus({ preventScroll: true });
    return () => {
      if (before instanceof HTMLElement && !opensKeyboard(before)) {
        before.focus({ preventScroll: true });
      }
    };
  }, [gate, isCovered]);
}

/** The page comes back by itself, and who taps "Try again" until then would press what lies below. */
function useCoverOnReturn(gate: RefObject<HTMLElement | null>, isOffline: boolean): void {
  const wasOffline = useRef(isOffline);
  useLayoutEffect(() => {
    const isInSight = gate.current?.closest('[inert]') === null;
    if (wasOffline.current && !isOffline && isInSight) {
      coverScreen();
    }
    wasOffline.current = isOffline;
  }, [gate, isOffline]);
}
