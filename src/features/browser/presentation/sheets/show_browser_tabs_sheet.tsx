/*
 * Lists the open tabs in a sheet, where one can be chosen or closed, or a new one asked for. The
 * inner sheet follows the cubit, so a closed tab leaves the list while the sheet stays open. The
 * promise tells only whether a new tab is wanted; a chosen tab is written to the cubit instead.
 * The list itself draws a state and calls back, which lets the gallery use it without a cubit.
 */
import { useEffect } from 'react';
import { BrowserUrl } from '#/core/browser/browser_url';
import { guardTaps } from '#/design_system/controls/guard_taps';
import { IconButton } from '#/design_system/controls/icon_button';
import { AddIcon, CloseIcon, GlobeIcon } from '#/design_system/icons/icons';
import { AccentDivider } from '#/design_system/surfaces/accent_divider';
import { BrowserMessages } from '#/l10n/browser_messages';
import type { Router } from '#/toolkit/navigation/router';
import { useRoute } from '#/toolkit/navigation/use_route';
import { showSheet } from '#/toolkit/overlays/show_sheet';
import { useBlocState } from '#/toolkit/use_bloc_state';
import type { BrowserTabsCubit } from '../../domain/browser_tabs_cubit';
import type { BrowserTabsState } from '../../domain/browser_tabs_state';
import { ActionRow } from './action_row';
import sheet from './browser_sheet.module.css';
import styles from './browser_tabs.module.css';

/** Resolves with true when the user wants a new tab. */
export async function showBrowserTabsSheet(router: Router, tabs: BrowserTabsCubit): Promise<boolean> {
  const wantsNew = await showSheet<boolean>(router, () => <BrowserTabsSheet tabs={tabs} />, {
    label: BrowserMessages.openTabs,
    dragHandle: true,
    maxHeight: 0.8,
  });
  // Choosing a tab or closing the last one ends the sheet without a value, which counts as no wish
  // for a new tab.
  return wantsNew ?? false;
}

function BrowserTabsSheet({ tabs }: { tabs: BrowserTabsCubit }) {
  const route = useRoute<boolean>();
  const state = useBlocState(tabs, (state) => state);
  const { isEmpty } = state;
  // Closing the route is a side effect, so it waits until the render is done. With two tabs,
  // closing one keeps the sheet open, and closing the other ends it.
  useEffect(() => {
    if (isEmpty) {
      route.close();
    }
  }, [isEmpty, route]);
  return (
    <BrowserTabs
      state={state}
      onSelect={(id) => {
        // The tab is made active before the route closes, so whoever waits for the sheet finds the
        // choice already in the cubit.
        tabs.activate(id);
        route.close();
      }}
      onClose={(id) => tabs.closeTab(id)}
      onNew={() => route.close(true)}
    />
  );
}

interface BrowserTabsProps {
  readonly state: BrowserTabsState;
  /**
   * The callbacks get ids and not places, so a row still means the same tab after others were
   * closed.
   */
  readonly onSelect: (id: string) => void;
  readonly onClose: (id: string) => void;
  readonly onNew: () => void;
}

export function BrowserTabs({ state, onSelect, onClose, onNew }: BrowserTabsProps) {
  // As a callback ref, guardTaps gets the element when React mounts it; being the same function at
  // each render, it is not attached anew. The two buttons of a row are siblings, so a tap that
  // closes a tab does not select it as well.
  return (
    <div ref={guardTaps} className={sheet.list}>
      <h2 className={sheet.title}>{BrowserMessages.openTabs}</h2>
      <ul className={styles.tabs}>
        {state.tabs.map(({ id, displayTitle, url }) => (
          <li key={id} className={styles.tab} data-active={id === state.activeId}>
            <button
              type="button"
              className={styles.select}
              aria-current={id === state.activeId}
              data-key={`browser_tab_row_${id}`}
              data-ripple
              onClick={() => onSelect(id)}
            >
              <GlobeIcon size={20} className={styles.globe} />
              <span className={styles.texts}>
                <span className={styles.title} dir="auto">
                  {displayTitle}
                </span>
                <bdi className={styles.host}>{BrowserUrl.hostOf(url)}</bdi>
              </span>
            </button>
            <IconButton
              label={BrowserMessages.closeTabOf(displayTitle)}
              icon={CloseIcon}
              size={20}
              className={styles.close}
              viewKey={`browser_tab_close_${id}`}
              onPressed={() => onClose(id)}
            />
          </li>
        ))}
      </ul>
      <AccentDivider />
      <ActionRow label={BrowserMessages.newTab} icon={AddIcon} viewKey="browser_tabs_new" onTap={onNew} />
    </div>
  );
}
