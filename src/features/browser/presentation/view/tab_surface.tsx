import { useLayoutEffect, useRef } from 'react';
import { useKeysToPage } from '#/design_system/views/use_keys_to_page';
import type { WebView } from '#/platform/web_views/web_views';
import type { BrowserTab } from '../../domain/browser_tab';
import styles from './browser_view.module.css';

interface TabSurfaceProps {
  readonly tab: BrowserTab;
  readonly open: (tab: BrowserTab) => WebView;
  readonly onTouch: () => void;
}

/** The page of a tab. It is the same one each time the tab is shown. */
export function TabSurface({ tab, open, onTouch }: TabSurfaceProps) {
  const place = useRef<HTMLDivElement>(null);
  const hadKeys = useRef(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: what a tab says about itself opens no other page.
  useLayoutEffect(() => {
    const { surface } = tab.keepAlive.show(() => open(tab));
    const frame = place.current;
    frame?.append(surface);
    if (hadKeys.current) {
      surface.querySelector('textarea')?.focus({ preventScroll: true });
    }
    return () => {
      hadKeys.current = surface.contains(document.activeElement);
      // Another screen may have taken it, while this one is on its way out.
      if (surface.parentElement === frame) {
        surface.remove();
      }
    };
  }, [tab.keepAlive]);
  useKeysToPage(place);
  return (
    <div
      ref={place}
      className={styles.page}
      data-key="browser_page"
      data-takes-keys
      onPointerDownCapture={onTouch}
      onKeyDownCapture={(event) => {
        onTouch();
        // The page takes all other keys, Tab included.
        if (event.key === 'F6') {
          event.preventDefault();
          event.stopPropagation();
          const view = event.currentTarget.closest('main');
          view?.querySelector<HTMLElement>('[role="toolbar"] button:enabled')?.focus();
        }
      }}
    />
  );
}
