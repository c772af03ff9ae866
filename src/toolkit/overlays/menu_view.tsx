import { type KeyboardEvent, type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { type Motion, moveIn, moveOut } from '../navigation/motion';
import { useRouteMotion } from '../navigation/use_route_motion';
import { type MenuPlace, placeMenu } from './menu_place';
import styles from './menu_view.module.css';
import { ModalBarrier } from './modal_barrier';

const fade: Motion = { away: { opacity: 0 }, duration: 120, easing: 'ease-out' };

interface MenuViewProps {
  readonly anchor: Element;
  readonly label: string;
  readonly children: ReactNode;
}

export function MenuView({ anchor, label, children }: MenuViewProps) {
  const barrier = useRef<HTMLDivElement>(null);
  const menu = useRef<HTMLDivElement>(null);
  const [place, setPlace] = useState<MenuPlace>();

  useLayoutEffect(() => {
    const update = () => {
      if (barrier.current) {
        setPlace(placeMenu(anchor.getBoundingClientRect(), barrier.current.getBoundingClientRect()));
      }
    };
    update();
    window.addEventListener('resize', update);
    return () => window.removeEventListener('resize', update);
  }, [anchor]);

  useRouteMotion(
    () => moveIn(menu.current, fade),
    () => moveOut(menu.current, fade),
  );

  return (
    <>
      <ModalBarrier ref={barrier} dismissible shade={0} />
      <div
        ref={menu}
        className={styles.menu}
        style={{ ...place }}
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
  // From the menu itself the arrow down leads to the first item, the arrow up to the last.
  const next = current < 0 && step < 0 ? -1 : (current + step) % items.length;
  items.at(next)?.focus();
}
