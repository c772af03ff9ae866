import { useLayoutEffect, useRef } from 'react';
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
  return (
    <div
      ref={place}
      style={{ height: '100%' }}
      data-takes-keys
      onPointerDownCapture={onTouch}
      onKeyDownCapture={onTouch}
    />
  );
}
