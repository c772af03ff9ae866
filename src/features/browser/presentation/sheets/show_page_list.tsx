/*
 * Shows the entries of a field on a web page and resolves with the index of the chosen one. The
 * sheet also closes, without a choice, when the promise that came with the list resolves. The list
 * puts the focus on a starting entry, and from there its keys move it. Entries have no id, so the
 * index always refers to the array as it was given.
 */
import { useEffect } from 'react';
import { CheckIcon } from '#/design_system/icons/icons';
import { BrowserMessages } from '#/l10n/browser_messages';
import type { WebList, WebListEntry } from '#/platform/web_views/web_views';
import type { Router } from '#/toolkit/navigation/router';
import { useRoute } from '#/toolkit/navigation/use_route';
import { moveFocus } from '#/toolkit/overlays/move_focus';
import { showSheet } from '#/toolkit/overlays/show_sheet';
import { followLetters } from './follow_letters';
import styles from './page_list.module.css';

/** The list of a field on a page. Resolves with the index of the chosen entry, or null. */
export function showPageList(router: Router, { entries, ended }: WebList): Promise<number | null> {
  return showSheet<number>(router, () => <PageListSheet entries={entries} ended={ended} />, {
    label: BrowserMessages.choose,
    dragHandle: true,
    maxHeight: 0.72,
  });
}

function PageListSheet({ entries, ended }: WebList) {
  const route = useRoute<number>();
  useEffect(() => {
    // No index goes along, so this ending counts as no choice.
    void ended.then(() => route.close());
  }, [ended, route]);
  // The first entry gives 0, so a caller has to compare the result with null and not test whether
  // it is truthy.
  return <PageList entries={entries} onChoose={(index) => route.close(index)} />;
}

interface PageListProps {
  readonly entries: readonly WebListEntry[];
  readonly onChoose: (index: number) => void;
}

export function PageList({ entries, onChoose }: PageListProps) {
  // A disabled button cannot take the focus, so a selected entry that is disabled does not count.
  // If the first of three is such a one, chosen is -1 and start is 1. If all are disabled, start
  // is -1 and no button asks for the focus.
  const chosen = entries.findIndex(({ isSelected, isEnabled }) => isSelected && isEnabled);
  const start = chosen < 0 ? entries.findIndex(({ isEnabled }) => isEnabled) : chosen;
  // A heading stands where the group differs from that of the entry before. The groups "", A, A,
  // B, A give headings at the second, fourth and fifth entries, so a group that comes back is
  // named again.
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: its buttons take the keys.
    <div
      className={styles.list}
      onKeyDown={(event) => {
        // Both get each key. Named keys such as ArrowDown pass through followLetters without
        // effect, except Enter, which clears the typed letters.
        moveFocus(event);
        followLetters(event);
      }}
    >
      {entries.map(({ text, group, isSelected, isEnabled }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: its place is all that names an entry.
        <div key={index} className={styles.entry}>
          {group !== '' && group !== entries[index - 1]?.group && (
            <p className={styles.group} dir="auto">
              {group}
            </p>
          )}
          <button
            type="button"
            className={styles.choice}
            disabled={!isEnabled}
            aria-pressed={isSelected}
            // biome-ignore lint/a11y/noAutofocus: as in any list, arrows go on from what is chosen.
            autoFocus={index === start}
            data-ripple
            onClick={() => onChoose(index)}
          >
            <span className={styles.text} dir="auto">
              {text}
            </span>
            {isSelected && <CheckIcon size={20} className={styles.check} />}
          </button>
        </div>
      ))}
    </div>
  );
}
