import { type ReactNode, useRef } from 'react';
import { moveItem } from './reorder';
import styles from './reorderable_list.module.css';
import { type Drag, useReorderDrag } from './use_reorder_drag';

interface ReorderableListProps<T> {
  readonly items: readonly T[];
  readonly keyOf: (item: T) => string;
  /** What it draws has a `data-drag-handle`, the part that lifts the item when it is held. */
  readonly renderItem: (item: T) => ReactNode;
  readonly onReorder: (items: readonly T[]) => void;
  /** An item begins to follow the finger. */
  readonly onLift?: () => void;
  /** Pixels below each item. */
  readonly gap: number;
}

/** Takes the height of its items; an item that is held can be dragged to another place. */
export function ReorderableList<T>({
  items: latest,
  keyOf,
  renderItem,
  onReorder,
  onLift = () => {},
  gap,
}: ReorderableListProps<T>) {
  const list = useRef<HTMLUListElement>(null);
  const items = useRef(latest);
  const { drag, onPointerDown } = useReorderDrag(list, {
    onLift,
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
      style={{ '--gap': `${gap}px` }}
      data-drag={drag ? true : undefined}
      onPointerDown={onPointerDown}
      // A long touch would open the browser's menu.
      onContextMenu={(event) => event.preventDefault()}
    >
      {items.current.map((item, index) => (
        <li
          key={keyOf(item)}
          className={styles.item}
          style={drag ? { '--shift': `${shiftOf(index, drag)}px` } : undefined}
          data-lifted={index === drag?.from ? (drag.isHeld ? 'held' : 'settling') : undefined}
        >
          <div className={styles.body}>{renderItem(item)}</div>
        </li>
      ))}
    </ul>
  );
}

/** How far an item makes room for the lifted one. */
function shiftOf(index: number, { from, to, height }: Drag): number {
  if (index > from && index <= to) {
    return -height;
  }
  return index < from && index >= to ? height : 0;
}
