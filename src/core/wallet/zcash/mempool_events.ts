import type { ZcashMempoolMessage } from '#/platform/engines/zcash_calls';
import { AppLogger } from '../../utils/logger';
import { WalletTransfer } from '../wallet_transfer';
import type { ZcashReads } from './zcash_reads';
import type { ZcashSession } from './zcash_session';
import { adoptedExpiryHeight } from './zcash_sync_rules';
import { zcashAssetId } from './zcash_transfer_from';

interface MempoolEventParts {
  readonly reads: ZcashReads;
  readonly session: () => ZcashSession | null;
  readonly now: () => Date;
  /** The chain has a block that the wallet hasn't. */
  readonly onNewTip: () => void;
  /** The activity has a new row. */
  readonly onNewRow: () => void;
}

/** Turns what the mempool's watch tells into passes and rows. */
export function takeMempoolMessage(message: ZcashMempoolMessage, parts: MempoolEventParts): void {
  const { now, onNewRow, onNewTip, reads, session } = parts;
  if (message.kind === 'height') {
    reads.feedTip = message.height;
    if (reads.tipHeight < message.height) {
      onNewTip();
    }
    return;
  }
  const transaction = session()?.mempoolTransaction(message);
  if (!transaction || reads.knownTransfers.some(({ txId }) => txId === transaction.txid)) {
    return;
  }
  const { amount, isSpend, memo, txid } = transaction;
  const isNew = !reads.pending.has(txid);
  const rowOf = (incoming: boolean) =>
    new WalletTransfer({
      txId: txid,
      assetId: zcashAssetId,
      amount: incoming ? amount : -amount,
      incoming,
      confirmations: 0,
      timestamp: now(),
      comment: memo,
    });
  if (isSpend && amount < 0n && isNew) {
    // Another device with the same phrase made it.
    reads.pending.addSpend(rowOf(false), adoptedExpiryHeight(Math.max(reads.tipHeight, reads.feedTip)));
    AppLogger.i(`Zcash mempool: adopted our spend ${txid} (${amount} zat) of another device`);
  } else if (!isSpend && amount > 0n) {
    reads.pending.addReceipt(rowOf(true), reads.feedTip);
    if (isNew) {
      AppLogger.i(`Zcash mempool: receipt ${txid} (${amount} zat)`);
    }
  } else {
    return;
  }
  if (isNew) {
    onNewRow();
  }
}
