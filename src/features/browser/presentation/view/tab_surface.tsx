import { useEffect, useLayoutEffect, useRef } from 'react';
import type { WebView } from '#/platform/web_views/web_views';
import { scrolls } from '#/toolkit/navigation/follow_keys';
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
  useEffect(() => {
    const enterPage = (event: KeyboardEvent) => {
      const field = place.current?.querySelector('textarea');
      const { activeElement: focused } = document;
      // To the page. From there the same key leads to the toolbar.
      if (event.key === 'F6') {
        event.preventDefault();
        field?.focus();
      } else if (field && scrolls.test(event.key) && focused === field.closest('[data-route]')) {
        event.preventDefault(); // Who has only just come wants to read on.
        field.focus();
        field.dispatchEvent(new KeyboardEvent(event.type, event));
      }
    };
    window.addEventListener('keydown', enterPage);
    return () => window.removeEventListener('keydown', enterPage);
  }, []);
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
