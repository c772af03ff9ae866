import { type KeyboardEvent, useLayoutEffect, useRef } from 'react';
import { useKeysToPage } from '#/design_system/views/use_keys_to_page';
import type { WebView } from '#/platform/web_views/web_views';

interface WebViewFrameProps {
  readonly view: WebView;
  readonly onTouch: () => void;
}

/** The place of a web view, whose page takes all touches and keys. */
export function WebViewFrame({ view, onTouch }: WebViewFrameProps) {
  const place = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    place.current?.replaceChildren(view.surface);
  }, [view]);
  useKeysToPage(place);
  return (
    <div
      ref={place}
      style={{ height: '100%' }}
      data-takes-keys
      onPointerDownCapture={onTouch}
      onKeyDownCapture={(event) => {
        onTouch();
        leaveOnF6(event);
      }}
    />
  );
}

/** To the app's own button nearest to the page, which takes all other keys, Tab included. */
function leaveOnF6(event: KeyboardEvent<HTMLElement>): void {
  if (event.key !== 'F6') {
    return;
  }
  event.preventDefault();
  event.stopPropagation();
  let button: HTMLElement | null = null;
  for (let at = event.currentTarget.parentElement; at && !button; at = at.parentElement) {
    button = at.querySelector('button:enabled:not([data-takes-keys] *)');
  }
  button?.focus();
}
