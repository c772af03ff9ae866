import { Value } from '#/toolkit/value';
import { isTime } from '../utils/is_time';
import { isJsonObject, type JsonObject } from '../utils/json_object';
import { JsonRecord } from '../utils/json_record';
import { SwapOrderStatus, swapOrderStatuses } from './swap_order_status';
import type { SwapRoute } from './swap_route';

export type SwapHistoryKind = 'swap' | 'privatePay';

interface SwapHistoryFields {
  /** See `swapIdOf`. Older ones have no provider in it. The wallet knows its deposit by it. */
  readonly id: string;
  readonly kind: SwapHistoryKind;
  readonly walletId: string;
  readonly route: SwapRoute;
  readonly providerId: string;
  /** The key of a `SwapAsset`, as `toKey`. */
  readonly fromKey: string;
  readonly toKey: string;
  readonly orderId: string;
  readonly status: SwapOrderStatus;
  /** Milliseconds since the epoch, as `updatedAt`. */
  readonly createdAt: number;
  readonly updatedAt: number;
  readonly amountFrom: bigint | null;
  /** What arrives, or is expected to. */
  readonly amountTo: bigint | null;
  readonly depositAddress: string;
  /** The memo that goes with the deposit. */
  readonly depositExtraId: string;
  /** Where the service was told to send the coins if the swap fails. */
  readonly refundAddress: string;
  /** Of the wallet's own payment. Empty until it is known. */
  readonly depositTxId: string;
  /** On this device, whose wallet knows whether it has paid. Of others nobody can tell. */
  readonly isMadeHere: boolean;
}

type OptionalFields = 'kind' | 'refundAddress' | 'depositTxId' | 'isMadeHere';
type NewSwapHistoryEntry = Omit<SwapHistoryFields, OptionalFields> &
  Partial<Pick<SwapHistoryFields, OptionalFields>>;

/** An order at its provider. Another provider can give the same id. */
export interface SwapOrderIdentity {
  readonly provider: string;
  readonly id: string;
}

/** Only swaps across chains have orders. What wallets know payments by has no blanks. */
export function swapIdOf({ id, provider }: SwapOrderIdentity): string {
  return `cross:${provider}:${id}`.replace(/\s/g, '_');
}

/** One swap or private payment, as the device remembers it. Texts that aren't known are empty. */
export class SwapHistoryEntry extends Value<SwapHistoryFields> {
  constructor(fields: NewSwapHistoryEntry) {
    super({ kind: 'swap', refundAddress: '', depositTxId: '', isMadeHere: false, ...fields });
  }

  /** Throws a `FormatException` for what is no entry. */
  static fromJson(json: unknown): SwapHistoryEntry {
    const record = new JsonRecord(json);
    const { isDepositInDoubt, isMadeHere, kind, route, status }: JsonObject = isJsonObject(json) ? json : {};
    const createdAt = record.integerOrNull('createdAt');
    const updatedAt = record.integerOrNull('updatedAt');
    const text = (name: string) => record.textOrNull(name) ?? '';
    return new SwapHistoryEntry({
      id: record.text('id'),
      kind: kind === 'privatePay' ? kind : 'swap',
      walletId: record.text('walletId'),
      route: route === 'native' ? route : 'cross',
      providerId: text('providerId'),
      fromKey: text('fromKey'),
      toKey: text('toKey'),
      orderId: text('orderId'),
      status: swapOrderStatuses.find((known) => known === status) ?? 'waiting',
      createdAt: isTime(createdAt) ? createdAt : 0,
      updatedAt: isTime(updatedAt) ? updatedAt : 0,
      amountFrom: record.amountOrNull('amountFrom'),
      amountTo: record.amountOrNull('amountTo'),
      depositAddress: text('depositAddress'),
      depositExtraId: text('depositExtraId'),
      refundAddress: text('refundAddress'),
      // Older versions said so of a payment that nobody had answered. Whether it has left is not known.
      depositTxId: isDepositInDoubt === true ? '' : text('depositTxId'),
      isMadeHere: isMadeHere === true,
    });
  }

  isOf({ id, provider }: SwapOrderIdentity): boolean {
    return this.route === 'cross' && this.orderId === id && this.providerId === provider;
  }

  /** Of another device's wallet, which the backup names by its fingerprint. Those deleted here go by theirs, too. */
  get isOfAbsentWallet(): boolean {
    return !this.isMadeHere && this.walletId.startsWith('fp1:');
  }

  get isOpen(): boolean {
    return !SwapOrderStatus.isTerminal(this.status);
  }

  toJSON() {
    return {
      id: this.id,
      walletId: this.walletId,
      route: this.route,
      providerId: this.providerId,
      fromKey: this.fromKey,
      toKey: this.toKey,
      orderId: this.orderId,
      status: this.status,
      createdAt: this.createdAt,
      updatedAt: this.updatedAt,
      amountFrom: this.amountFrom?.toString() ?? null,
      amountTo: this.amountTo?.toString() ?? null,
      depositAddress: this.depositAddress,
      depositExtraId: this.depositExtraId,
      depositTxId: this.depositTxId,
      ...(this.kind !== 'swap' && { kind: this.kind }),
      ...(this.refundAddress !== '' && { refundAddress: this.refundAddress }),
      ...(this.isMadeHere && { isMadeHere: true }),
    };
  }
}
