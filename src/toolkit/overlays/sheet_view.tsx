import { type CSSProperties, type ReactNode, useLayoutEffect, useRef } from 'react';
import { useRoute, useRoutePhase } from '../navigation/use_route';
import { useRouteMotion } from '../navigation/use_route_motion';
import { useRouter } from '../navigation/use_router';
import { ModalBarrier } from './modal_barrier';
import { listenForSheetDrag } from './sheet_drag';
import { SheetMover } from './sheet_mover';
import { placesOf } from './sheet_places';
import styles from './sheet_view.module.css';
import type { SheetOptions } from './show_sheet';

export function SheetView({ options, children }: { options: SheetOptions; children: ReactNode }) {
  const {
    label,
    dismissible = true,
    draggable = true,
    dragHandle,
    maxHeight = 1,
    sizes,
    transparent,
  } = options;
  const router = useRouter();
  const sheet = useRef<HTMLDivElement>(null);
  const barrier = useRef<HTMLDivElement>(null);
  const mover = useRef<SheetMover>(null);

  useLayoutEffect(() => {
    if (!sheet.current || !barrier.current) {
      return;
    }
    const moves = new SheetMover(sheet.current, barrier.current, placesOf(sizes), () => router.maybePop());
    mover.current = moves;
    const cancels = [
      draggable ? listenForSheetDrag(sheet.current, moves) : null,
      sizes ? openFullyWhenNeeded(sheet.current, moves) : null,
    ];
    return () => {
      for (const cancel of cancels) {
        cancel?.();
      }
    };
  }, [router, draggable, sizes]);

  useRouteMotion(
    useRoute(),
    useRoutePhase(),
    () => mover.current?.enter(),
    () => mover.current?.leave(),
  );

  return (
    <>
      <ModalBarrier ref={barrier} dismissible={dismissible} />
      <div
        ref={sheet}
        className={styles.sheet}
        style={{ '--share': sizes?.max ?? maxHeight } as CSSProperties}
        role="dialog"
        aria-modal="true"
        aria-label={label}
        tabIndex={-1}
        data-takes-focus
        data-transparent={transparent}
        data-sized={sizes !== undefined}
      >
        {dragHandle && <div className={styles.handle} />}
        <div className={styles.content}>{children}</div>
      </div>
    </>
  );
}

/**
 * The lower part of a half-open sheet lies below the screen's edge. It opens when its list is scrolled by wheel or
 * key, or when the focus goes down there.
 */
function openFullyWhenNeeded(sheet: HTMLElement, mover: SheetMover): () => void {
  const onScroll = ({ target }: Event) => {
    if (!mover.isFullyOpen && target instanceof Element && target.scrollTop > 0) {
      mover.settle(0);
    }
  };
  const onFocus = ({ target }: FocusEvent) => {
    if (!mover.isFullyOpen && target instanceof Element && target !== sheet) {
      if (target.getBoundingClientRect().bottom > window.innerHeight) {
        mover.settle(0);
      }
    }
  };
  sheet.addEventListener('scroll', onScroll, true);
  sheet.addEventListener('focusin', onFocus);
  return () => {
    sheet.removeEventListener('scroll', onScroll, true);
    sheet.removeEventListener('focusin', onFocus);
  };
}
