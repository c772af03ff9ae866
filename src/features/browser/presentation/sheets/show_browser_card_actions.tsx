/*
 * Asks whether a bookmark is to be edited or removed, and answers with the choice alone. A tapped
 * row closes the route with its action, and the caller does the work, so no bookmark changes here.
 */
import type { BrowserBookmark } from '#/core/browser/browser_bookmark';
import { DeleteIcon, EditIcon } from '#/design_system/icons/icons';
import { BrowserMessages } from '#/l10n/browser_messages';
import type { Router } from '#/toolkit/navigation/router';
import { showSheet } from '#/toolkit/overlays/show_sheet';
import { ActionRow } from './action_row';
import styles from './browser_sheet.module.css';

export type BrowserCardAction = 'edit' | 'remove';

/**
 * Only the name is taken from the bookmark: it labels the sheet and heads it. Null means that
 * neither action was chosen.
 */
export function showBrowserCardActions(
  router: Router,
  { name }: BrowserBookmark,
): Promise<BrowserCardAction | null> {
  return showSheet<BrowserCardAction>(
    router,
    (route) => <BrowserCardActions name={name} onChoose={(action) => route.close(action)} />,
    { label: name, dragHandle: true },
  );
}

interface BrowserCardActionsProps {
  readonly name: string;
  readonly onChoose: (action: BrowserCardAction) => void;
}

/**
 * Knows no route, only a callback, which lets the gallery draw it with one that does nothing.
 */
export function BrowserCardActions({ name, onChoose }: BrowserCardActionsProps) {
  return (
    <div className={styles.list}>
      <h2 className={styles.title} dir="auto">
        {name}
      </h2>
      <ActionRow
        label={BrowserMessages.edit}
        icon={EditIcon}
        viewKey="browser_card_edit"
        onTap={() => onChoose('edit')}
      />
      <ActionRow
        label={BrowserMessages.remove}
        icon={DeleteIcon}
        isDangerous
        viewKey="browser_card_remove"
        onTap={() => onChoose('remove')}
      />
    </div>
  );
}
