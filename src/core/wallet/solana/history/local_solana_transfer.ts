import { type TransferPurpose, WalletTransfer } from '../../wallet_transfer';
import { sol } from '../sends/solana_send_refusals';
import type { SolanaPendingSend } from '../state/solana_pending_send';

/** A payment of the wallet as a row of the activity, until the history has it. */
export function localSolanaTransfer(send: SolanaPendingSend, address: string): WalletTransfer {
  return new WalletTransfer({
    txId: send.txId,
    timestamp: new Date(send.sentAt),
    confirmations: 0,
    feeAtomic: send.fee,
    ...movementOf(send, address),
  });
}

interface Movement {
  readonly assetId: string;
  readonly amount: bigint;
  readonly incoming: boolean;
  readonly purpose: TransferPurpose | null;
  readonly feeAtomic?: bigint;
}

function movementOf(send: SolanaPendingSend, address: string): Movement {
  const { amount, assetId, fee, setup, stakeKind, to } = send;
  if (stakeKind === 'stake') {
    return { assetId: sol.id, amount: amount + setup, incoming: false, purpose: 'stake' };
  }
  if (stakeKind === 'unstake') {
    return { assetId: sol.id, amount: 0n, incoming: false, purpose: 'unstake' };
  }
  if (stakeKind === 'withdraw') {
    return { assetId: sol.id, amount, incoming: true, purpose: 'stakeWithdrawal' };
  }
  const cost = { incoming: false, feeAtomic: fee + setup };
  return to === address
    ? { ...cost, assetId: sol.id, amount: 0n, purpose: 'selfTransfer' }
    : { ...cost, assetId, amount, purpose: amount === 0n ? 'contractCall' : null };
}
