import type { TransferPrivacy, TransferPurpose, WalletTransfer } from '#/core/wallet/wallet_transfer';
import { HistoryMessages } from '#/l10n/history_messages';

const privacyLabels: Readonly<Record<TransferPrivacy, string>> = {
  shielded: HistoryMessages.shielded,
  transparent: HistoryMessages.transparent,
  mixed: HistoryMessages.partlyTransparent,
};

const stakingLabels: Partial<Record<TransferPurpose, string>> = {
  stake: HistoryMessages.staked,
  unstake: HistoryMessages.unstaked,
  stakeWithdrawal: HistoryMessages.withdrewStake,
};

const feeOnlyLabels: Partial<Record<TransferPurpose, string>> = {
  ...stakingLabels,
  shield: HistoryMessages.shieldFee,
  poolMigration: HistoryMessages.upgradeFee,
  selfTransfer: HistoryMessages.selfTransferFee,
  approval: HistoryMessages.approvalFee,
  contractCall: HistoryMessages.contractFee,
  failed: HistoryMessages.failedPayment,
};

/** Who can see a transfer. Null where the chain knows no difference. */
export function transferPrivacyLabel(privacy: TransferPrivacy | null): string | null {
  return privacy && privacyLabels[privacy];
}

/** Null for what has nothing to do with a stake. */
export function stakingLabel(purpose: TransferPurpose | null): string | null {
  return (purpose && stakingLabels[purpose]) ?? null;
}

/** Names a transaction that has cost its fee and moved nothing else. */
export function feeOnlyLabel(purpose: TransferPurpose | null): string {
  return (purpose && feeOnlyLabels[purpose]) ?? HistoryMessages.networkFee;
}

/** What a transfer is called that is no part of a swap. */
export function transferTitle({ incoming, isFeeOnly, isUnsent, purpose }: WalletTransfer): string {
  if (isUnsent) {
    return HistoryMessages.notSent;
  }
  if (isFeeOnly) {
    return feeOnlyLabel(purpose);
  }
  return stakingLabel(purpose) ?? (incoming ? HistoryMessages.received : HistoryMessages.sent);
}
