import { type TransferPurpose, WalletTransfer } from '../../wallet_transfer';
import { isErc20ApproveCall } from './call_data_of_history';

interface ChainTransfer {
  readonly assetId: string;
  readonly amount: bigint;
  readonly confirmations: number;
  readonly from: string;
  readonly to: string;
  readonly hash: string;
  readonly timestamp: Date;
  /** The wallet whose activity it is. */
  readonly address: string;
  readonly feeWei?: bigint | null;
  /** The call data. */
  readonly input?: string;
}

/** The row of one transfer. */
export function evmTransferFrom(transfer: ChainTransfer): WalletTransfer {
  const { address, assetId, confirmations, feeWei = null, from, hash, input = '', timestamp, to } = transfer;
  const isFromMe = sameEvmAddress(from, address);
  const isToMe = sameEvmAddress(to, address);
  const incoming = isToMe && !isFromMe;
  const amount = isFromMe && isToMe ? 0n : transfer.amount;
  return new WalletTransfer({
    txId: hash,
    assetId,
    amount,
    incoming,
    confirmations,
    timestamp,
    feeAtomic: incoming ? null : feeWei,
    purpose: !incoming && amount === 0n ? purposeOf(isToMe, input) : null,
  });
}

/** Letters may be large or small. */
export function sameEvmAddress(one: string, other: string): boolean {
  return one.toLowerCase() === other.toLowerCase();
}

function purposeOf(isToMe: boolean, input: string): TransferPurpose | null {
  if (isToMe) {
    return 'selfTransfer';
  }
  if (isErc20ApproveCall(input)) {
    return 'approval';
  }
  return input.length >= 6 ? 'contractCall' : null;
}
