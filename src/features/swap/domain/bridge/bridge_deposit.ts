import type { Asset } from '#/core/assets/asset';
import { BroadcastUncertainException, TransactionException } from '#/core/error/transaction_errors';
import type { Payment } from '#/core/payments/payment';
import type { SwapSides } from '../swap_sides';

/** A swap that the wallet pays into the bridge's contracts itself. */
export interface BridgeDeposit extends SwapSides {
  /** What was confirmed, in atomic units of `from`. */
  readonly amount: bigint;
  /** There when exactly this is to arrive. */
  readonly exactOutput: bigint | null;
  /** The payee on Zano. */
  readonly destination: string;
  /** `from`, as the wallet knows it. */
  readonly spendAsset: Asset;
  /** What the user accepted in `BridgeDepositBelowMarketFailure`, for this same amount. */
  readonly acceptedBridgeValue: bigint | null;
  /** Of the screen on which it was confirmed. Once that session ends, nothing more is signed. */
  readonly payment: Payment;
  /** Gets the order's id right before the deposit leaves. When it fails, nothing is deposited. */
  readonly onOrder?: (orderId: string) => Promise<void>;
}

export interface BridgeDepositReceipt {
  readonly orderId: string;
  readonly txId: string;
  /** Null: the confirmed amount. */
  readonly spentAmount: bigint | null;
}

/** Pays deposits from the wallets of one chain. Throws an `AppException` when nothing was deposited. */
export interface BridgeDepositService {
  executeDeposit(deposit: BridgeDeposit): Promise<BridgeDepositReceipt>;
}

/** The deposit may have left. Its order tells what becomes of it. */
export class BridgeDepositUncertainException extends BroadcastUncertainException {
  constructor(
    message: string,
    txId: string | null,
    readonly orderId: string,
  ) {
    super(message, txId);
  }
}

/** In USDC, with 6 decimals. */
export interface DepositValues {
  /** What the deposit brings at least. */
  readonly bridgeValue: bigint;
  readonly marketValue: bigint;
}

export class BridgeDepositBelowMarketException extends TransactionException {
  constructor(readonly values: DepositValues) {
    super(
      'This deposit could return far less than the ETH is worth at the market price, so nothing was deposited',
    );
  }
}
