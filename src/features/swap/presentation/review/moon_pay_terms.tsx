/*
 * Shows a provider's legal text with a button that opens the full terms in a browser. The host
 * comes from the environment and the page from the caller, so swaps and other flows can share it.
 * A link that doesn't open is reported to the user.
 */
import { Env } from '#/config/env';
import { openLink } from '#/core/sharing/open_link';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { OpenInNewIcon } from '#/design_system/icons/icons';
import { SwapReviewMessages } from '#/l10n/swap_review_messages';
import { useSnackBar } from '#/toolkit/overlays/use_snack_bar';
import styles from './moon_pay_terms.module.css';

interface MoonPayTermsProps {
  /** For the log: who shows them. */
  readonly owner: 'Swap' | 'Ramp';
  /** What they apply to. */
  readonly text: string;
  readonly linkText: string;
  /** Below "/legal/". */
  readonly page: string;
  readonly viewKey: string;
}

/** The only provider that asks for them to be shown. */
export function MoonPayTerms({ owner, text, linkText, page, viewKey }: MoonPayTermsProps) {
  const say = useSnackBar();
  // The top-level domain ".invalid" is reserved and never resolves. With such a host the text
  // stays, but the button is left out, as it would lead nowhere.
  const host = Env.moonPayHost;
  const open = async () => {
    // The log gets only the type of the error, along with the owner that tells the flows apart.
    const isOpen = await openLink(`https://${host}/legal/${page}`, (error) =>
      AppLogger.w(`${owner}: could not open the MoonPay terms: ${errorType(error)}`),
    );
    // Goes by the result, not by the error callback, so the user is told whenever openLink gives
    // false.
    if (!isOpen) {
      say(SwapReviewMessages.linkNotOpened);
    }
  };
  return (
    <div className={styles.terms}>
      <p>{text}</p>
      {!host.endsWith('.invalid') && (
        <button
          type="button"
          className={styles.link}
          data-key={viewKey}
          data-ripple
          onClick={() => void open()}
        >
          <OpenInNewIcon size={14} />
          {linkText}
        </button>
      )}
    </div>
  );
}
