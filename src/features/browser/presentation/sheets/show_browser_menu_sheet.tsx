/*
 * Offers what can be done with an open page and resolves with the name of the chosen action. A
 * fixed table holds the rows in the order they are shown; the component maps it, and a tap closes
 * the route with the action. Carrying it out is left to the caller.
 */
import { AddIcon, CloseIcon, LinkIcon, OpenInNewIcon, ShareIcon } from '#/design_system/icons/icons';
import { BrowserMessages } from '#/l10n/browser_messages';
import type { Router } from '#/toolkit/navigation/router';
import { showSheet } from '#/toolkit/overlays/show_sheet';
import { ActionRow } from './action_row';
import styles from './browser_sheet.module.css';

export type BrowserMenuAction = 'newTab' | 'share' | 'copyLink' | 'openExternally' | 'closeTab';

/**
 * The const assertion keeps the names as literals, so one that is not a BrowserMenuAction fails to
 * compile at onChoose. The check goes one way: an action added to the type still needs its row
 * here.
 */
const rows = [
  ['newTab', BrowserMessages.newTab, AddIcon, 'browser_menu_new_tab'],
  ['share', BrowserMessages.share, ShareIcon, 'browser_menu_share'],
  ['copyLink', BrowserMessages.copyLink, LinkIcon, 'browser_menu_copy'],
  ['openExternally', BrowserMessages.openOutside, OpenInNewIcon, 'browser_menu_external'],
  ['closeTab', BrowserMessages.closeTab, CloseIcon, 'browser_menu_close_tab'],
] as const;

export function showBrowserMenuSheet(router: Router, title: string): Promise<BrowserMenuAction | null> {
  return showSheet<BrowserMenuAction>(
    router,
    (route) => <BrowserMenu title={title} onChoose={(action) => route.close(action)} />,
    { label: BrowserMessages.more, dragHandle: true },
  );
}

interface BrowserMenuProps {
  readonly title: string;
  readonly onChoose: (action: BrowserMenuAction) => void;
}

export function BrowserMenu({ title, onChoose }: BrowserMenuProps) {
  // The table does not say which row is dangerous; that is decided by the action, and closeTab is
  // the only one.
  return (
    <div className={styles.list}>
      <h2 className={styles.title} dir="auto">
        {title}
      </h2>
      {rows.map(([action, label, icon, viewKey]) => (
        <ActionRow
          key={action}
          label={label}
          icon={icon}
          isDangerous={action === 'closeTab'}
          viewKey={viewKey}
          onTap={() => onChoose(action)}
        />
      ))}
    </div>
  );
}
