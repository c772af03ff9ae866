/*
 * Puts the address bar above the page and the toolbar below it, all fed from one `tab`. Taps go
 * back to the caller through the handlers, and nothing is kept here. A failure is laid over the
 * page, which stays mounted beneath it.
 */
import type { ReactNode } from 'react';
import { BackButton } from '#/design_system/controls/back_button';
import { HeaderCircleButton } from '#/design_system/controls/header_circle_button';
import { BrowserMessages } from '#/l10n/browser_messages';
import type { BrowserTab } from '../../domain/browser_tab';
import { BrowserAddressBar } from './browser_address_bar';
import { BrowserToolbar, type BrowserToolbarProps } from './browser_toolbar';
import styles from './browser_view.module.css';
import { PageFailure } from './page_failure';

/**
 * These three are worked out from `tab`, so a caller can't pass values that contradict it.
 */
export interface BrowserViewProps
  extends Omit<BrowserToolbarProps, 'canGoBack' | 'canGoForward' | 'isLoading'> {
  /** The one on the screen. */
  readonly tab: BrowserTab;
  readonly openTabs: number;
  readonly onLeave: () => void;
  readonly onAddress: () => void;
  readonly onTabs: () => void;
  /** The page itself. */
  readonly children: ReactNode;
}

/**
 * `toolbar` gathers what isn't named here: `isBookmarked` and the toolbar's handlers, whose
 * `onReload` also serves as the retry of a failure.
 */
export function BrowserView({
  tab,
  openTabs,
  onLeave,
  onAddress,
  onTabs,
  children,
  ...toolbar
}: BrowserViewProps) {
  // A progress of 0.4 means loading: a bar of 40% and a stop button. At 1 the bar goes and reload
  // is back.
  const { url, progress, canGoBack, canGoForward, failure } = tab;
  return (
    <main className={styles.view}>
      <header className={styles.header}>
        <BackButton label={BrowserMessages.leave} viewKey="browser_leave" onTap={onLeave} />
        <h1 style={{ display: 'contents' }}>
          <BrowserAddressBar
            url={url}
            isDoubtful={failure?.kind === 'certificate'}
            progress={progress}
            onTap={onAddress}
          />
        </h1>
        <HeaderCircleButton
          semanticLabel={`${BrowserMessages.tabs}: ${openTabs}`}
          viewKey="browser_tabs"
          onTap={onTabs}
        >
          <span className={styles.count}>{openTabs}</span>
        </HeaderCircleButton>
      </header>
      <div className={styles.body}>
        <div className={styles.page} inert={failure !== null}>
          {children}
        </div>
        {failure && <PageFailure failure={failure} onRetry={toolbar.onReload} />}
      </div>
      <BrowserToolbar
        {...toolbar}
        canGoBack={canGoBack}
        canGoForward={canGoForward}
        isLoading={progress < 1}
      />
    </main>
  );
}
