import { moonPayHost } from '#/config/deployment';
import { Env } from '#/config/env';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { OpenInNewIcon } from '#/design_system/icons/icons';
import { SwapOrderMessages } from '#/l10n/swap_order_messages';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { useSnackBar } from '#/toolkit/overlays/use_snack_bar';
import styles from './moon_pay_terms.module.css';

/** The only provider that asks for them to be shown. */
export function MoonPayTerms() {
  const say = useSnackBar();
  const host = Env.optional('MOONPAY_HOST', moonPayHost);
  const open = async () => {
    try {
      await sl.get(deviceToken).links.open(`https://${host}/legal/swap_terms_of_use`);
    } catch (error) {
      AppLogger.w(`Swap: could not open the MoonPay terms: ${errorType(error)}`);
      say(SwapOrderMessages.linkNotOpened);
    }
  };
  return (
    <div className={styles.terms}>
      <p>{SwapOrderMessages.moonPayTerms}</p>
      {!host.endsWith('.invalid') && (
        <button
          type="button"
          className={styles.link}
          data-key="swap_review_moonpay_terms"
          data-ripple
          onClick={() => void open()}
        >
          <OpenInNewIcon size={14} />
          {SwapOrderMessages.moonPayTermsLink}
        </button>
      )}
    </div>
  );
}
