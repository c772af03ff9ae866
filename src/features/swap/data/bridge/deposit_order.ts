/*
 * Carries one bridge deposit from its first checks to the broadcast, for the code of the single
 * chains. `requireAmount`, `payoutOf`, `payingWallet` and `requireFittingNote` throw before money
 * moves. A `DepositOrder` then ties everything together by one uuid: `seal` puts it into the
 * encrypted note, and `send` reports it as the order's id, broadcasts, and returns it with the
 * receipt. `seal` has to come first, as the caller's `call` pays with the note already made.
 */
import type { CoinType } from '#/core/coins/coin_type';
import { WalletException } from '#/core/error/exceptions';
import { BroadcastUncertainException, TransactionException } from '#/core/error/transaction_errors';
import { swapIdOf } from '#/core/swaps/swap_history_entry';
import { AppLogger } from '#/core/utils/logger';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import type { PaymentTerms } from '#/core/wallet/payments/payment_under_way';
import { whileWanted } from '#/core/wallet/payments/while_wanted';
import type { DeviceClock } from '#/platform/clock/device_clock';
import {
  type BridgeDeposit,
  type BridgeDepositReceipt,
  BridgeDepositUncertainException,
} from '../../domain/bridge/bridge_deposit';
import type { BridgeDepositRoute } from '../../domain/bridge/bridge_deposit_route';
import { TindralDollarBridge } from '../../domain/bridge/tindral_dollar_bridge';
import { swapBill } from '../../domain/orders/swap_bill';
import { bridgeProviderId } from '../../domain/swap_provider';
import { exactAmountText } from './bridge_amounts';
import { exactPlaces } from './bridge_deposit_checks';
import {
  type BridgeDepositPayload,
  depositPayloadJson,
  encryptBridgeEnvelope,
  type RsaPublicKey,
} from './bridge_deposit_envelope';
import type { BridgeExactEstimate } from './bridge_exact_estimate';
import { sendInSession } from './send_in_session';

export function requireAmount({ amount }: BridgeDeposit): void {
  if (amount <= 0n) {
    throw new TransactionException('The deposit amount must be positive');
  }
}

/** What the note says to be paid out. Null: tdUSD, without a word. */
export function payoutOf({ to }: BridgeDeposit): 'ZANO' | null {
  // Throws for an asset that the bridge doesn't pay out, so a null from here can be relied on to
  // mean tdUSD.
  if (!TindralDollarBridge.isPayoutSource(to)) {
    throw new TransactionException(`The bridge cannot pay a deposit out in ${to.displayTicker}`);
  }
  return TindralDollarBridge.payoutAssetFor(to);
}

/** The wallet in whose session the deposit was confirmed. It and its address are taken once. */
export function payingWallet<Wallet extends WalletBase>(
  { payment }: BridgeDeposit,
  coin: CoinType,
  otherwise: string,
): Wallet {
  // The session comes from the payment itself, not from whichever wallet is open now. Otherwise a
  // switch of wallets after the confirmation could make another one pay.
  const { session } = payment;
  if (session.wallet.coin !== coin || !session.isOpen) {
    throw new WalletException(otherwise);
  }
  // The cast rests on the coin check above: the caller has to name the wallet type that belongs to
  // `coin`.
  return session.wallet as Wallet;
}

/** What differs between the chains. */
type ChainsPart = Pick<
  BridgeDepositPayload,
  'amountUsdt' | 'depositAsset' | 'ethAccount' | 'minDaiOut' | 'sourceChain' | 'tronAccount' | 'zanoAddress'
>;

/** One deposit with its note, which is new for each. */
export class DepositOrder {
  /**
   * Made once per order, because the note, the order id and the log have to carry the same one. A
   * second deposit needs a new `DepositOrder`.
   */
  readonly uuid = crypto.randomUUID();
  readonly #deposit: BridgeDeposit;
  readonly #route: BridgeDepositRoute;
  readonly #requireWanted: () => void;

  constructor(deposit: BridgeDeposit, route: BridgeDepositRoute, clock: DeviceClock) {
    this.#deposit = deposit;
    this.#route = route;
    // Set up with the order and called in `send`, so the check covers the time spent on preparing.
    this.#requireWanted = whileWanted({}, clock);
  }

  get id(): string {
    return TindralDollarBridge.encodeDepositOrderId(this.uuid);
  }

  /** The note, sealed for the bridge. */
  seal(
    part: ChainsPart,
    exact: BridgeExactEstimate | null,
    { now, publicKey }: { readonly now: number; readonly publicKey: RsaPublicKey },
  ): Promise<Uint8Array> {
    const { exactOutput, to } = this.#deposit;
    const payout = payoutOf(this.#deposit);
    // An exact payout is stated in one of two ways: in tdUSD by `destinationAmount`, in ZANO by
    // the signed quote. For tdUSD digits past the fourth place are cut: 1234567890000 with 12
    // decimals becomes "1.2345".
    const payload: BridgeDepositPayload = {
      ...part,
      uuid: this.uuid,
      ts: now,
      destinationAsset: payout,
      destinationAmount:
        exactOutput !== null && payout === null
          ? exactAmountText(exactOutput, to.decimals, exactPlaces)
          : null,
      exactQuote: exact?.exactQuote ?? null,
    };
    // `now` is written into the note as `ts`, so it has to be in milliseconds.
    return encryptBridgeEnvelope(depositPayloadJson(payload), publicKey);
  }

  /**
   * Nothing refuses any more but the chain. `call` gets by what the wallet knows what it pays for: who was told that nothing
   * left orders the same anew. `crossingFee` is what TRON takes for the way to Ethereum, in sun.
   */
  async send(
    call: (terms: PaymentTerms) => Promise<string>,
    {
      crossingFee = null,
      spentAmount,
    }: { readonly crossingFee?: bigint | null; readonly spentAmount: bigint },
  ): Promise<BridgeDepositReceipt> {
    const { amount, exactOutput, onOrder, payment } = this.#deposit;
    this.#requireWanted(); // Approvals wait for their blocks, and the device can sleep meanwhile.
    const payout = payoutOf(this.#deposit) ?? 'tdUSD';
    // For the log only. A crossing fee marks the deposit as one from TRON.
    const [name, details] =
      crossingFee === null
        ? ['Bridge deposit', `${this.#route.symbol} → ${payout}${exactOutput === null ? '' : ', exact'}`]
        : ['Bridge TRON deposit', `LayerZero fee ${crossingFee} sun, ${payout}`];
    // Awaited before the broadcast, so that the caller knows the id even if the app stops in the
    // middle. If it throws, nothing has been sent, and the error passes as it is because it lies
    // outside the `try`.
    await onOrder?.(this.id);
    try {
      // The same id as in the receipt, so the wallet's payment and the swap can be matched.
      const paysFor = swapIdOf({ provider: bridgeProviderId, id: this.id });
      const bill = swapBill(this.#deposit, amount);
      const txId = await sendInSession(payment, () => call({ paysFor, bill }));
      AppLogger.i(`${name} broadcast: uuid=${this.uuid} tx=${txId} (${details})`);
      // Null says that exactly the ordered amount was spent; a number is given only where it
      // differs.
      return { orderId: this.id, txId, spentAmount: spentAmount === amount ? null : spentAmount };
    } catch (error) {
      // The transaction may or may not have gone out. The error is wrapped with the order id and
      // the transaction id, so that the caller can follow the deposit instead of paying again.
      // Other errors pass unchanged.
      if (error instanceof BroadcastUncertainException) {
        AppLogger.w(`${name} uuid=${this.uuid} has no answer: ${error.message}`);
        throw new BridgeDepositUncertainException(error.message, error.txId, this.id);
      }
      throw error;
    }
  }
}

/**
 * Null means that there is no limit to check. What counts is the sealed size: with a 2048-bit key,
 * 285 bytes more than the JSON text, so 400 bytes of text make 685.
 */
export function requireFittingNote(envelope: Uint8Array, most: bigint | null): void {
  if (most !== null && BigInt(envelope.length) > most) {
    throw new TransactionException(
      `The deposit note is larger than the bridge accepts (${envelope.length} > ${most} bytes)`,
    );
  }
}
