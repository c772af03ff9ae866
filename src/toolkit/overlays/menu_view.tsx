import { type KeyboardEvent, type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { type Motion, moveIn, moveOut } from '../navigation/motion';
import { useRoute, useRoutePhase } from '../navigation/use_route';
import { useRouteMotion } from '../navigation/use_route_motion';
import { placeMenu } from './menu_place';
import styles from './menu_view.module.css';
import { ModalBarrier } from './modal_barrier';
import type { MenuOptions } from './show_menu';

const fade: Motion = { keyframes: [{ opacity: 0 }], duration: 120, easing: 'ease-out' };

interface MenuViewProps {
  readonly anchor: Element;
  readonly options: MenuOptions;
  readonly children: ReactNode;
}

export function MenuView({ anchor, options, children }: MenuViewProps) {
  const { label, gap = 8, maxHeight = 320 } = options;
  const menu = useRef<HTMLDivElement>(null);
  const [place, setPlace] = useState(() =>
    placeMenu(anchor.getBoundingClientRect(), innerHeight, gap, maxHeight),
  );

  useLayoutEffect(() => {
    const update = () => setPlace(placeMenu(anchor.getBoundingClientRect(), innerHeight, gap, maxHeight));
    window.addEventListener('resize', update);
    return () => window.removeEventListener('resize', update);
  }, [anchor, gap, maxHeight]);

  useRouteMotion(
    useRoute(),
    useRoutePhase(),
    () => menu.current && moveIn(menu.current, fade),
    () => menu.current && moveOut(menu.current, fade),
  );

  return (
    <>
      <ModalBarrier dismissible color="transparent" />
      <div
        ref={menu}
        className={styles.menu}
        style={place}
        role="menu"
        aria-label={label}
        tabIndex={-1}
        data-takes-focus
        onKeyDown={moveFocus}
      >
        {children}
      </div>
    </>
  );
}

function moveFocus(event: KeyboardEvent<HTMLElement>): void {
  const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
  if (step === undefined) {
    return;
  }
  event.preventDefault();
  const items = [...event.currentTarget.querySelectorAll<HTMLElement>('button:enabled')];
  const current = items.findIndex((item) => item.matches(':focus'));
  const next = current < 0 ? (step > 0 ? 0 : -1) : (current + step) % items.length;
  items.at(next)?.focus();
}
