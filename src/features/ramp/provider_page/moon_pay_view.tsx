/*
 * Draws the provider's page inside a scaffold and lays over it a spinner, a failure notice or a
 * window that the page has opened. It holds no state of its own: the props decide which layer
 * shows, and presses go back through the callbacks. The page's element stays in the tree beneath
 * whatever covers it.
 */
import type { ReactNode } from 'react';
import { HeaderCircleButton } from '#/design_system/controls/header_circle_button';
import { CloseIcon, CloudOffIcon } from '#/design_system/icons/icons';
import { ZareriScaffold } from '#/design_system/surfaces/zareri_scaffold';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { PageFailure } from '#/features/browser/presentation/view/page_failure';
import { KitMessages } from '#/l10n/kit_messages';
import { RampMessages } from '#/l10n/ramp_messages';
import type { WebViewFailure } from '#/platform/web_views/web_views';
import styles from './moon_pay_view.module.css';

interface MoonPayViewProps {
  readonly isLoading: boolean;
  /**
   * Wins over isLoading: with both set, the notice shows and not the spinner.
   */
  readonly hasFailed: boolean;
  /**
   * Matters only together with hasFailed, where it picks the text of the notice.
   */
  readonly needsBrowser: boolean;
  /** The page itself. */
  readonly page: ReactNode;
  /** A window that the page has opened, or null. */
  readonly popup: {
    readonly page: ReactNode;
    /**
     * Wins over failure, the other way round than for the page: during a new try the spinner hides
     * the old failure.
     */
    readonly isLoading: boolean;
    readonly failure: WebViewFailure | null;
  } | null;
  /**
   * Leaves the whole page, whereas onClosePopup takes away just the window above it.
   */
  readonly onClose: () => void;
  readonly onClosePopup: () => void;
  readonly onRetry: () => void;
  readonly onRetryPopup: () => void;
}

export function MoonPayView({
  isLoading,
  hasFailed,
  needsBrowser,
  page,
  popup,
  onClose,
  onClosePopup,
  onRetry,
  onRetryPopup,
}: MoonPayViewProps) {
  // A covered page is inert, so neither taps nor the focus reach what lies under the cover. An
  // open window makes it inert too, and hides it.
  const isCovered = isLoading || hasFailed;
  return (
    <ZareriScaffold title={RampMessages.moonPay} backIcon={CloseIcon} onBack={onClose}>
      <div className={styles.layers}>
        <div className={styles.page} inert={isCovered || popup !== null} hidden={popup !== null}>
          {page}
        </div>
        {isCovered && (
          <div className={styles.cover}>
            {hasFailed ? <LoadFailed needsBrowser={needsBrowser} onRetry={onRetry} /> : <ProgressCircle />}
          </div>
        )}
        {popup !== null && (
          <div className={styles.popup}>
            <div className={styles.bar}>
              <HeaderCircleButton
                semanticLabel={KitMessages.close}
                viewKey="moonpay_popup_close"
                onTap={onClosePopup}
              >
                <CloseIcon size={20} />
              </HeaderCircleButton>
            </div>
            <div className={styles.window}>
              <div className={styles.page} inert={popup.isLoading || popup.failure !== null}>
                {popup.page}
              </div>
              {popup.isLoading ? (
                <div className={styles.cover}>
                  <ProgressCircle />
                </div>
              ) : (
                popup.failure && <PageFailure failure={popup.failure} onRetry={onRetryPopup} />
              )}
            </div>
          </div>
        )}
      </div>
    </ZareriScaffold>
  );
}

/**
 * The alert role lets screen readers announce the failure when it appears, without moving the
 * focus. Trying again is offered in both cases, even when a browser is needed.
 */
function LoadFailed({ needsBrowser, onRetry }: { needsBrowser: boolean; onRetry: () => void }) {
  return (
    <div className={styles.failure} role="alert">
      <CloudOffIcon size={40} />
      <p>{needsBrowser ? RampMessages.needsBrowser : RampMessages.pageNotLoaded}</p>
      <button type="button" className="text-button" data-key="moonpay_retry" data-ripple onClick={onRetry}>
        {RampMessages.tryAgain}
      </button>
    </div>
  );
}
