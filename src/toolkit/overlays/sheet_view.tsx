/*
 * Draws a modal sheet over its barrier and ties it to its route. Layout effects attach a
 * SheetMover, which both the drag listeners and openWhenNeeded drive, and prepare a sheet that
 * opens by itself. A drag that ends in closing goes through the router, which may refuse. The
 * route's motions move barrier and sheet together.
 */
import { type CSSProperties, type ReactNode, useLayoutEffect, useRef } from 'react';
import type { Cancel } from '../cancel';
import { easeInCubic, easeOutCubic, type Motion, moveIn, moveOut } from '../navigation/motion';
import { coverScreen } from '../navigation/press_cover';
import { useRoute } from '../navigation/use_route';
import { useRouteMotion } from '../navigation/use_route_motion';
import { useRouter } from '../navigation/use_router';
import { ModalBarrier } from './modal_barrier';
import { listenForSheetDrag } from './sheet_drag';
import { SheetMover } from './sheet_mover';
import type { SheetOptions } from './sheet_options';
import { placesOf } from './sheet_place';
import styles from './sheet_view.module.css';

const below = { transform: 'translateY(100%)' };
const enter: Motion = { away: below, duration: 280, easing: easeOutCubic };
const exit: Motion = { away: below, duration: 200, easing: easeInCubic };
/**
 * Lasts as long as the sheet's exit, so both are gone at the same time; on entering, the shade is
 * complete 80 ms before the sheet has arrived.
 */
const fade: Motion = { away: { opacity: 0 }, duration: 200, easing: 'linear' };

export function SheetView({ options, children }: { options: SheetOptions; children: ReactNode }) {
  const { label, dismissible = true, draggable = true, maxHeight = 1, sizes, opensByItself } = options;
  const router = useRouter();
  const route = useRoute();
  const sheet = useRef<HTMLDivElement>(null);
  const barrier = useRef<HTMLDivElement>(null);

  // The sizes are compared by identity: a new object with equal numbers builds a new mover, which
  // puts the sheet back at its initial place. The cleanup removes the old listeners first, so two
  // movers never answer the same drag.
  useLayoutEffect(() => {
    if (!draggable || !sheet.current || !barrier.current) {
      return;
    }
    // It may have been closed under the finger.
    const close = () => !route.isTop || router.maybePop();
    // When the route is no longer on top, close answers true, so the mover doesn't bring back a
    // sheet that is already going.
    const mover = new SheetMover(sheet.current, barrier.current, placesOf(sizes), close);
    const cancels = [listenForSheetDrag(sheet.current, mover), openWhenNeeded(sheet.current, mover)];
    return () => {
      for (const cancel of cancels) {
        cancel();
      }
    };
  }, [router, route, draggable, sizes]);

  useLayoutEffect(() => {
    if (opensByItself) {
      coverScreen();
      // Nobody has asked for it, so its news is said with its name: what has come, or who asks.
      const texts = ['h2', 'header p'].map((part) => sheet.current?.querySelector(part)?.textContent);
      // Drops missing texts and a heading that equals the label, which would be said twice: label
      // and h2 "Incoming call" with the paragraph "Mobile" leave just "Mobile". Texts that change
      // later are not read again, as the effect depends on the label alone.
      const news = texts.filter((text) => text && text !== label);
      sheet.current?.setAttribute('aria-description', news.join(' '));
    }
  }, [opensByItself, label]);

  useRouteMotion(
    () => Promise.all([moveIn(barrier.current, fade), moveIn(sheet.current, enter)]),
    () => Promise.all([moveOut(barrier.current, fade), moveOut(sheet.current, exit)]),
  );

  // With sizes, max replaces maxHeight, because the places are shares of the sheet at its largest:
  // initial 0.6 and max 0.9 let a draggable sheet open pulled down by a third.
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
        data-transparent={options.transparent}
        data-sized={sizes !== undefined}
      >
        {options.dragHandle && <div className={styles.handle} />}
        <div className={styles.content}>{children}</div>
      </div>
    </>
  );
}

/**
 * The lower part of a half-open sheet lies below the screen's edge. It opens when its list is scrolled by wheel or
 * key, or when keys lead the focus down there. What is pressed there must stay below the finger.
 */
function openWhenNeeded(sheet: HTMLElement, mover: SheetMover): Cancel {
  const listeners = new AbortController();
  const { signal } = listeners;
  const onScroll = ({ target }: Event) => {
    // A scroll event also comes when a list returns to its top, and that is no reason to open.
    if (target instanceof Element && target.scrollTop > 0) {
      mover.open();
    }
  };
  const onFocus = ({ target }: FocusEvent) => {
    const screen = sheet.offsetParent?.getBoundingClientRect();
    // A focus that comes from pressing a button usually doesn't match :focus-visible, so the sheet
    // stays put under the finger. The sheet itself is left out: it can take the focus and reaches
    // below the screen while half open, so it would open at once.
    if (screen && target instanceof Element && target !== sheet && target.matches(':focus-visible')) {
      if (target.getBoundingClientRect().bottom > screen.bottom) {
        mover.open();
      }
    }
  };
  // Scroll events of inner elements don't bubble, so the sheet hears them just in the capture
  // phase.
  sheet.addEventListener('scroll', onScroll, { signal, capture: true });
  sheet.addEventListener('focusin', onFocus, { signal });
  return () => listeners.abort();
}
