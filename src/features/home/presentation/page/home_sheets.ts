// What opens over the home. It comes with the first sheet that is opened.
export { maybeShowBackupPrompt } from '../backup_prompt/maybe_show_backup_prompt';
export { showIncomingPaymentSheet } from '../incoming_payment/show_incoming_payment_sheet';
export { showLockedBalanceSheet } from '../locked_balance/show_locked_balance_sheet';
export { showPoolBreakdownSheet } from '../pools/show_pool_breakdown_sheet';
export { showShieldConfirmSheet } from '../pools/show_shield_confirm_sheet';
export { showSyncDetailsSheet } from '../sync_details/show_sync_details_sheet';
