import { SendSheetShell } from '#/design_system/payment/send_sheet_shell';
import { SwapScreenMessages } from '#/l10n/swap_screen_messages';
import type { Router } from '#/toolkit/navigation/router';
import { showSheet } from '#/toolkit/overlays/show_sheet';
import styles from './show_swap_rate_type_info.module.css';

/** Explains both kinds of rate. */
export function showSwapRateTypeInfo(router: Router): Promise<null> {
  return showSheet<null>(router, () => <SwapRateTypeInfo />, {
    label: SwapScreenMessages.rateType,
    transparent: true,
  });
}

export function SwapRateTypeInfo() {
  return (
    <SendSheetShell title={SwapScreenMessages.rateType}>
      <dl className={styles.explained}>
        <dt className={styles.name}>{SwapScreenMessages.float}</dt>
        <dd className={styles.text}>{SwapScreenMessages.floatExplained}</dd>
        <dt className={styles.name}>{SwapScreenMessages.fixed}</dt>
        <dd className={styles.text}>{SwapScreenMessages.fixedExplained}</dd>
      </dl>
    </SendSheetShell>
  );
}
