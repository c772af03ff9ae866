import type { ReactNode } from 'react';
import { BrowserUrl } from '#/core/browser/browser_url';
import { BackButton } from '#/design_system/controls/back_button';
import { HeaderCircleButton } from '#/design_system/controls/header_circle_button';
import type { Icon } from '#/design_system/icons/create_icon';
import {
  ErrorCircleIcon,
  GlobeIcon,
  SearchOffIcon,
  WarningIcon,
  WifiOffIcon,
} from '#/design_system/icons/icons';
import { Placeholder } from '#/design_system/views/placeholder';
import { BrowserMessages } from '#/l10n/browser_messages';
import type { WebViewFailure } from '#/platform/web_views/web_views';
import type { BrowserTab } from '../../domain/browser_tab';
import { BrowserAddressBar } from './browser_address_bar';
import { BrowserToolbar, type BrowserToolbarProps } from './browser_toolbar';
import styles from './browser_view.module.css';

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

export function BrowserView({
  tab,
  openTabs,
  onLeave,
  onAddress,
  onTabs,
  children,
  ...toolbar
}: BrowserViewProps) {
  const { url, progress, canGoBack, canGoForward, failure } = tab;
  return (
    <main className={styles.view}>
      <header className={styles.header}>
        <BackButton label={BrowserMessages.leave} viewKey="browser_leave" onTap={onLeave} />
        <BrowserAddressBar
          url={url}
          isDoubtful={failure?.kind === 'certificate'}
          progress={progress}
          onTap={onAddress}
        />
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

const icons: Readonly<Record<WebViewFailure['kind'], Icon>> = {
  certificate: WarningIcon,
  offline: WifiOffIcon,
  notFound: SearchOffIcon,
  unreachable: ErrorCircleIcon,
  crashed: ErrorCircleIcon,
  noBrowser: GlobeIcon,
};

/** There is no way on to a site that fails: whoever poses as another would offer one, too. */
function PageFailure({ failure, onRetry }: { failure: WebViewFailure; onRetry: () => void }) {
  const { kind, url } = failure;
  return (
    <div className={styles.failure} data-key="browser_failure">
      <Placeholder
        {...BrowserMessages.failures[kind](BrowserUrl.hostOf(url))}
        icon={icons[kind]}
        iconColor={kind === 'certificate' ? 'var(--error)' : undefined}
      >
        <button type="button" className="text-button" data-key="browser_retry" data-ripple onClick={onRetry}>
          {BrowserMessages.tryAgain}
        </button>
      </Placeholder>
    </div>
  );
}
