/*
 * Covers a page that couldn't be shown with a message, an icon and a button to try again. The kind
 * of failure picks the text and the icon, and the retry is left to the caller.
 */
import { BrowserUrl } from '#/core/browser/browser_url';
import type { Icon } from '#/design_system/icons/create_icon';
import {
  ErrorCircleIcon,
  GlobeIcon,
  SearchOffIcon,
  TimerOffIcon,
  WarningIcon,
  WifiOffIcon,
} from '#/design_system/icons/icons';
import { Placeholder } from '#/design_system/views/placeholder';
import { BrowserMessages } from '#/l10n/browser_messages';
import type { WebViewFailure } from '#/platform/web_views/web_views';
import styles from './page_failure.module.css';

/**
 * A record over all kinds, so a new kind without an icon doesn't compile.
 */
const icons: Readonly<Record<WebViewFailure['kind'], Icon>> = {
  certificate: WarningIcon,
  offline: WifiOffIcon,
  notFound: SearchOffIcon,
  unreachable: ErrorCircleIcon,
  expired: TimerOffIcon,
  crashed: ErrorCircleIcon,
  ended: ErrorCircleIcon,
  noBrowser: GlobeIcon,
};

interface PageFailureProps {
  readonly failure: WebViewFailure;
  readonly onRetry: () => void;
}

/** There is no way on to a site that fails: whoever poses as another would offer one, too. */
export function PageFailure({ failure, onRetry }: PageFailureProps) {
  // This is the address that failed, which names the site in the message. Only a certificate
  // failure colours the icon as an error.
  const { kind, url } = failure;
  return (
    <div className={styles.failure} role="alert" data-key="browser_failure">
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
