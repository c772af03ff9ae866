/*
 * Opens a sheet that explains the floating and the fixed rate, each as a term followed by its
 * description. The texts are constant, so the content needs no state and no bloc.
 */
import { SendSheetShell } from '#/design_system/payment/send_sheet_shell';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import type { Router } from '#/toolkit/navigation/router';
import { showSheet } from '#/toolkit/overlays/show_sheet';
import styles from './show_swap_rate_type_info.module.css';

/** Explains both kinds of rate. */
export function showSwapRateTypeInfo(router: Router): Promise<null> {
  // The promise is that of the sheet. Its result type is null, so a caller learns nothing from it
  // and may ignore it.
  return showSheet<null>(router, () => <SwapRateTypeInfo />, {
    label: SwapFormMessages.rateType,
    transparent: true,
  });
}

export function SwapRateTypeInfo() {
  return (
    <SendSheetShell title={SwapFormMessages.rateType}>
      <dl className={styles.explained}>
        <dt className={styles.name}>{SwapFormMessages.float}</dt>
        <dd className={styles.text}>{SwapFormMessages.floatExplained}</dd>
        <dt className={styles.name}>{SwapFormMessages.fixed}</dt>
        <dd className={styles.text}>{SwapFormMessages.fixedExplained}</dd>
      </dl>
    </SendSheetShell>
  );
}
