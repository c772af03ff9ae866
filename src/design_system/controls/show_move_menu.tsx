import { ReorderMessages } from '#/l10n/reorder_messages';
import type { Router } from '#/toolkit/navigation/router';
import { showMenu } from '#/toolkit/overlays/show_menu';
import { ArrowDownIcon, ArrowUpFromLineIcon, ArrowUpIcon } from '../icons/icons';
import { speak } from '../views/speak';
import { moveItem } from './reorder';
import styles from './show_move_menu.module.css';

interface MoveMenuOptions<T> {
  /** Below it the menu opens. */
  readonly item: Element;
  readonly items: readonly T[];
  readonly index: number;
}

/** For who can't drag. Answers the items in their new order; null: they stay. */
export function showMoveMenu<T>(
  router: Router,
  { item, items, index }: MoveMenuOptions<T>,
): Promise<readonly T[] | null> {
  const choices = [
    { label: ReorderMessages.up, icon: ArrowUpIcon, to: index - 1 },
    { label: ReorderMessages.down, icon: ArrowDownIcon, to: index + 1 },
    { label: ReorderMessages.first, icon: ArrowUpFromLineIcon, to: 0 },
  ];
  return showMenu<readonly T[]>(
    router,
    item,
    (route) =>
      choices.map(({ label, icon: ChoiceIcon, to }) => (
        <button
          key={label}
          type="button"
          className={styles.choice}
          role="menuitem"
          disabled={to === index || !(to in items)}
          data-ripple
          onClick={() => {
            route.close(moveItem(items, index, to));
            sayPlace(to, items.length);
          }}
        >
          <ChoiceIcon size={20} />
          {label}
        </button>
      )),
    ReorderMessages.title,
  );
}

/** Tells whoever can't see it where an item is now that keys or a menu have moved. */
export function sayPlace(index: number, count: number): void {
  speak(ReorderMessages.place(index + 1, count));
}
