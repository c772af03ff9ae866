import { JsonRecord } from '#/core/utils/json_record';
import type { PaymentStanding } from '#/core/wallet/payments/payment_under_way';
import { Value } from '#/toolkit/value';
import { type RampEnvironment, rampEnvironments } from './ramp_environment';
import { type RampFlow, rampFlows } from './ramp_flow';
import type { RampOrder } from './ramp_order';
import { RampOrderState } from './ramp_order_state';

/** Stands for the id of a deposit that has left, or may have, when nobody has named one. */
const unknownTxId = '?';

interface KnownFromTheStart {
  /** Made by the app, for MoonPay and itself. */
  readonly externalTransactionId: string;
  readonly walletId: string;
  readonly flow: RampFlow;
  /** MoonPay's code of the asset. */
  readonly code: string;
  readonly assetId: string;
  /** As entered: money for a purchase, coins for a sale. */
  readonly amount: string;
  readonly fiat: string;
  readonly environment: RampEnvironment;
  /** Milliseconds since the epoch, as `updatedAt`. */
  readonly createdAt: number;
}

/** Null as long as nobody has told. */
interface LearntLater {
  /** The last one that the proxy has told. */
  readonly state: RampOrderState | null;
  readonly moonPayId: string | null;
  readonly cryptoAmount: string | null;
  readonly fiatAmount: string | null;
  /** When a new price runs out, in milliseconds since the epoch. */
  readonly quoteExpiresAt: number | null;
  /** What MoonPay's page said when it came back, as the next three. */
  readonly returnedDepositAddress: string | null;
  readonly returnedDepositTag: string | null;
  readonly returnedAmount: string | null;
  readonly returnedCurrency: string | null;
  /** Of the wallet's own payment. "?": it may have left. Empty: it surely hasn't. */
  readonly depositTxId: string | null;
  /** True: MoonPay wants other coins than this sale's, or has them sent elsewhere than its page said. */
  readonly depositMismatch: boolean | null;
  readonly failureReason: string | null;
  /** The state in which the user put the order's banner away. */
  readonly dismissedState: RampOrderState | null;
}

type NewRampOrderRecord = KnownFromTheStart & { readonly updatedAt: number } & Partial<LearntLater>;

/** An order that was opened here, as the device remembers it. */
export class RampOrderRecord extends Value<KnownFromTheStart & { readonly updatedAt: number } & LearntLater> {
  static readonly unknownTxId = unknownTxId;

  constructor(fields: NewRampOrderRecord) {
    super({
      state: null,
      moonPayId: null,
      cryptoAmount: null,
      fiatAmount: null,
      quoteExpiresAt: null,
      returnedDepositAddress: null,
      returnedDepositTag: null,
      returnedAmount: null,
      returnedCurrency: null,
      depositTxId: null,
      depositMismatch: null,
      failureReason: null,
      dismissedState: null,
      ...fields,
    });
  }

  /** Throws a `FormatException` for what is no record. */
  static fromJson(json: unknown): RampOrderRecord {
    const record = new JsonRecord(json);
    return new RampOrderRecord({
      externalTransactionId: record.text('externalTransactionId'),
      walletId: record.text('walletId'),
      flow: record.name('flow', rampFlows),
      code: record.text('code'),
      assetId: record.text('assetId'),
      amount: record.text('amount'),
      fiat: record.text('fiat'),
      environment:
        record.textOrNull('environment') === null ? 'sandbox' : record.name('environment', rampEnvironments),
      createdAt: record.integer('createdAt'),
      updatedAt: record.integer('updatedAt'),
      state: RampOrderState.fromWire(record.textOrNull('state')),
      moonPayId: record.textOrNull('moonPayId'),
      cryptoAmount: record.textOrNull('cryptoAmount'),
      fiatAmount: record.textOrNull('fiatAmount'),
      quoteExpiresAt: record.integerOrNull('quoteExpiresAt'),
      returnedDepositAddress: record.textOrNull('returnedDepositAddress'),
      returnedDepositTag: record.textOrNull('returnedDepositTag'),
      returnedAmount: record.textOrNull('returnedAmount'),
      returnedCurrency: record.textOrNull('returnedCurrency'),
      depositTxId: record.textOrNull('depositTxId'),
      depositMismatch: record.flagOrNull('depositMismatch'),
      failureReason: record.textOrNull('failureReason'),
      dismissedState: RampOrderState.fromWire(record.textOrNull('dismissedState')),
    });
  }

  /** By which the wallet knows the payment of a sale's coins. */
  get paymentKey(): string {
    return `sale ${this.externalTransactionId}`;
  }

  /** With what the wallet says of that payment. Null: it knows of none, or it was long ago. */
  withDeposit(standing: PaymentStanding | null): RampOrderRecord {
    if (!standing) {
      return this;
    }
    const { kind, txId } = standing;
    const known = kind === 'sent' ? txId : '';
    return this.copyWith({ depositTxId: kind === 'unsent' ? '' : known || unknownTxId });
  }

  /** MoonPay still works on it, or hasn't begun. */
  get isLive(): boolean {
    return this.state !== 'completed' && this.state !== 'failed';
  }

  /** MoonPay has it, as far as anybody told: its proxy or its page, or the wallet has paid for it. */
  get isKnown(): boolean {
    return this.state !== null || this.moonPayId !== null || this.hasDeposit;
  }

  /** The wallet has paid, or may have. */
  get hasDeposit(): boolean {
    return (this.depositTxId ?? '') !== '';
  }

  get depositUncertain(): boolean {
    return this.depositTxId === unknownTxId;
  }

  /** A sale whose coins are still to be sent. Nobody should send them while it is known not to match. */
  get awaitsDeposit(): boolean {
    const { depositMismatch, flow, hasDeposit, state } = this;
    return flow === 'sell' && state === 'awaitingDeposit' && !hasDeposit && !depositMismatch;
  }

  /** What the proxy leaves out stays as it was. */
  updatedFrom(order: RampOrder, now: number): RampOrderRecord {
    return this.copyWith({
      updatedAt: now,
      state: order.state,
      // After a new price, MoonPay asks for its deposit anew.
      depositMismatch: order.state === 'awaitingDeposit' ? undefined : null,
      moonPayId: order.id ?? undefined,
      cryptoAmount: order.cryptoAmount?.text,
      fiatAmount: order.fiatAmount?.text,
      quoteExpiresAt: order.quoteExpiresAt?.getTime(),
      failureReason: order.failureReason ?? undefined,
    });
  }

  /** Without what isn't known. */
  toJSON(): object {
    return Object.fromEntries(Object.entries(this).filter(([, value]) => value !== null));
  }
}
