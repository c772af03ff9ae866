import { type ReactNode, type SyntheticEvent, useContext, useLayoutEffect, useRef } from 'react';
import { click } from '#/toolkit/navigation/missed_clicks';
import { noteHold } from '#/toolkit/navigation/press_cover';
import { pressTimes } from '#/toolkit/navigation/press_times';
import { RouterContext } from '#/toolkit/navigation/use_router';
import { glideChildren } from '../layout/glide_children';
import { columnLayout, moveItem, type Offset, type ReorderLayout } from './reorder';
import styles from './reorderable_list.module.css';
import { useReorderDrag } from './use_reorder_drag';

const loadMoves = () => import('./show_move_menu');

interface ReorderableListProps<T> {
  readonly items: readonly T[];
  readonly keyOf: (item: T) => string;
  /** What it draws has a `data-drag-handle`, the part that lifts the item when it is held. */
  readonly renderItem: (item: T) => ReactNode;
  readonly onReorder: (items: readonly T[]) => void;
  /** An item begins to follow the finger. */
  readonly onLift?: () => void;
  /** An item was held and let go in its place. When left out, a menu moves the item then. */
  readonly onHold?: (item: T) => void;
  /** Pixels between the items, and below the last one. */
  readonly gap: number;
  /** In one column when left out. */
  readonly layout?: ReorderLayout;
}

/** Takes the height of its items; an item that is held can be dragged to another place. */
export function ReorderableList<T>({
  items: latest,
  keyOf,
  renderItem,
  onReorder,
  onLift = () => {},
  onHold,
  gap,
  layout = columnLayout,
}: ReorderableListProps<T>) {
  const list = useRef<HTMLUListElement>(null);
  const items = useRef(latest);
  const router = useContext(RouterContext);
  const openMenu = async (index: number) => {
    const item = list.current?.children[index]?.querySelector('[data-drag-handle]');
    if (item && router) {
      const { showMoveMenu } = await loadMoves();
      const order = await showMoveMenu(router, { item, items: items.current, index });
      if (order) {
        onReorder(order);
      }
    }
  };
  const indexOf = (target: EventTarget) =>
    [...(list.current?.children ?? [])].findIndex((item) => target instanceof Node && item.contains(target));
  /** For the keys of a menu, a mouse's second button, and screen readers that press what has no other use. */
  const openMenuFrom = ({ target }: SyntheticEvent) => {
    if (!onHold && target instanceof Element && target.closest('[data-drag-handle]')) {
      void openMenu(indexOf(target));
    }
  };
  const order = latest.map(keyOf).join('\n');
  /** Browsers don't count keys with Alt, so who has tapped the item before has no ring around it. */
  const isMovedByKeys = useRef(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: an item that keys have moved may be out of sight now.
  useLayoutEffect(() => {
    const { activeElement } = document;
    const isByKeys = isMovedByKeys.current || activeElement?.matches(':focus-visible');
    isMovedByKeys.current = false;
    if (isByKeys && list.current?.contains(activeElement)) {
      void activeElement?.scrollIntoView({ block: 'nearest' });
    }
  }, [order]);
  useLayoutEffect(() => glideChildren(list.current), []);
  const { drag, onPointerDown } = useReorderDrag(list, {
    layout,
    onLift() {
      noteHold();
      onLift();
    },
    onHold: (index, press) => {
      const item = items.current[index];
      const button = list.current?.children[index]?.querySelector('[data-drag-handle] button');
      if (button && !onHold && press.lastedMs < pressTimes.slowestTap) {
        click(button, press.end);
      } else if (onHold && item !== undefined) {
        onHold(item);
      } else {
        void openMenu(index);
      }
    },
    onDrop: (from, to) => onReorder(moveItem(items.current, from, to)),
  });
  // What changes while a finger holds an item waits, or another item would lie below that finger.
  if (!drag) {
    items.current = latest;
  }
  return (
    <ul
      ref={list}
      className={styles.list}
      style={{ '--gap': `${gap}px`, '--columns': layout.columns }}
      data-drag={drag ? true : undefined}
      data-grid={layout.columns > 1}
      onPointerDown={onPointerDown}
      // The finger that lets an item go means no tap.
      onClickCapture={(event) => {
        if (drag) {
          event.stopPropagation();
        }
      }}
      onClick={(event) => event.detail === 0 && isOnlyHandle(event.target) && openMenuFrom(event)}
      onContextMenu={(event) => {
        const isTouch = (event.nativeEvent as PointerEvent).pointerType === 'touch';
        // A long touch that has lifted nothing is a slow tap, of which "missed_clicks.ts" makes a click.
        if (!isTouch || drag) {
          event.preventDefault();
        }
        if (!isTouch) {
          openMenuFrom(event);
        }
      }}
      onKeyDown={(event) => {
        const index = event.altKey ? indexOf(event.target) : -1;
        const to = index < 0 ? null : placeAfter(event.key, index, items.current.length - 1);
        if (to !== null && !drag) {
          event.preventDefault();
          isMovedByKeys.current = true;
          onReorder(moveItem(items.current, index, to));
          void loadMoves().then(({ sayPlace }) => sayPlace(to, latest.length));
        } else if (isOnlyHandle(event.target) && (event.key === 'Enter' || event.key === ' ')) {
          event.preventDefault();
          openMenuFrom(event);
        }
      }}
    >
      {items.current.map((item, index) => (
        <li
          key={keyOf(item)}
          className={styles.item}
          style={drag ? { '--shift': pixels(layout.restOf(drag.boxes, index, drag)) } : undefined}
          data-lifted={index === drag?.from ? (drag.isHeld ? 'held' : 'settling') : undefined}
        >
          <div className={styles.body}>{renderItem(item)}</div>
        </li>
      ))}
    </ul>
  );
}

/** It does nothing but move. */
const isOnlyHandle = (target: EventTarget) =>
  target instanceof Element && target.matches('[data-drag-handle][tabindex]');

const pixels = ({ x, y }: Offset) => `${x}px ${y}px`;

/** Where an item goes by the keyboard; null if nowhere. */
function placeAfter(key: string, place: number, last: number): number | null {
  const places: Readonly<Record<string, number>> = {
    ArrowUp: place - 1,
    ArrowDown: place + 1,
    Home: 0,
    End: last,
  };
  const next = places[key] ?? place;
  return next === place || next < 0 || next > last ? null : next;
}
