/*
 * Opens a sheet that introduces private payments with a short list of points and one button. The
 * sheet's content knows nothing of the route: it calls onDone, and the opening function turns that
 * into closing the route. Nothing is chosen here, so the promise only tells that the sheet has
 * gone.
 */
import { ZareriCtaButton } from '#/design_system/controls/zareri_cta_button';
import type { Icon } from '#/design_system/icons/create_icon';
import { CurrencyExchangeIcon, ScannerIcon, ShieldIcon } from '#/design_system/icons/icons';
import { SendSheetShell } from '#/design_system/payment/send_sheet_shell';
import { PrivatePayMessages } from '#/l10n/private_pay_messages';
import type { Router } from '#/toolkit/navigation/router';
import { showSheet } from '#/toolkit/overlays/show_sheet';
import styles from './show_private_pay_intro_sheet.module.css';

/**
 * Pairs of icon and text, listed in the order they are shown. The text also serves as the React
 * key, so no two points may read the same.
 */
const points: readonly (readonly [Icon, string])[] = [
  [ScannerIcon, PrivatePayMessages.introScan],
  [CurrencyExchangeIcon, PrivatePayMessages.introPaidIn],
  [ShieldIcon, PrivatePayMessages.introPrivacy],
];

/** Tells what Private Pay is. */
export function showPrivatePayIntroSheet(router: Router): Promise<null> {
  // The route is closed without a value, which fits a result type of null.
  return showSheet<null>(router, (route) => <PrivatePayIntro onDone={() => route.close()} />, {
    label: PrivatePayMessages.title,
    transparent: true,
  });
}

/**
 * Takes a plain callback in place of a route, so it can also be drawn outside a sheet, as the
 * gallery does.
 */
export function PrivatePayIntro({ onDone }: { onDone: () => void }) {
  return (
    <SendSheetShell title={PrivatePayMessages.title} subtitle={PrivatePayMessages.introSubtitle}>
      <ul className={styles.points} data-key="private_pay_intro">
        {points.map(([PointIcon, text]) => (
          <li key={text} className={styles.point}>
            <span className={styles.icon}>
              <PointIcon size={20} />
            </span>
            <span className={styles.text}>{text}</span>
          </li>
        ))}
      </ul>
      <ZareriCtaButton
        label={PrivatePayMessages.introDone}
        onPressed={onDone}
        viewKey="private_pay_intro_done"
      />
    </SendSheetShell>
  );
}
