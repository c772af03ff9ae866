/*
 * Draws a menu next to the element that opened it, over an unshaded barrier that can be dismissed.
 * The barrier's box serves as the screen in which `placeMenu` finds room, and the result goes
 * straight into the menu's style. Only the menu fades with the route.
 */
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { type Motion, moveIn, moveOut } from '../navigation/motion';
import { useRouteMotion } from '../navigation/use_route_motion';
import { type MenuPlace, placeMenu } from './menu_place';
import styles from './menu_view.module.css';
import { ModalBarrier } from './modal_barrier';
import { moveFocus } from './move_focus';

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

  // Measures before the browser paints, so the menu isn't seen without its place. A resize
  // measures again; scrolling or a moving anchor doesn't.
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
