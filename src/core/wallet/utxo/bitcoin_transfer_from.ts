import { WalletTransfer } from '../wallet_transfer';

interface TransactionFigures {
  readonly assetId: string;
  readonly txid: string;
  /** Null while it is unconfirmed. */
  readonly height: number | null;
  readonly tipHeight: number;
  readonly time: Date;
  /** Null when others paid a part of it. */
  readonly fee: bigint | null;
  /** What the wallet's addresses got, and what they gave. */
  readonly received: bigint;
  readonly sent: bigint;
}

const mostConfirmations = 2 ** 30;

/** `height` is null while it is unconfirmed. */
export function confirmationsAt(height: number | null, tipHeight: number): number {
  return height === null ? 0 : Math.min(Math.max(tipHeight - height + 1, 1), mostConfirmations);
}

/** The one row of a transaction in the activity. */
export function bitcoinTransferFrom(figures: TransactionFigures): WalletTransfer {
  const { assetId, fee, height, received, sent, time, tipHeight, txid } = figures;
  const incoming = received > sent;
  const paid = sent - received - (fee ?? 0n);
  const amount = incoming ? received - sent : paid > 0n ? paid : 0n;
  return new WalletTransfer({
    txId: txid,
    assetId,
    amount,
    incoming,
    confirmations: confirmationsAt(height, tipHeight),
    timestamp: time,
    feeAtomic: fee,
    purpose: !incoming && amount === 0n ? 'selfTransfer' : null,
  });
}
