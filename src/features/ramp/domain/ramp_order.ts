import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { JsonRecord } from '#/core/utils/json_record';
import { FormatException } from '#/toolkit/format_exception';
import { Value } from '#/toolkit/value';
import type { Decimal } from './decimal';
import { type RampFlow, rampFlows } from './ramp_flow';
import { rampDecimalFrom, rampStringFrom, rampTagFrom, rampTimeFrom } from './ramp_json';
import { RampOrderState } from './ramp_order_state';

/** Where MoonPay wants the coins of a sale. */
export interface RampDeposit {
  readonly address: string;
  /** A memo that the coins would have to carry. */
  readonly tag: string | null;
}

/** An order as the proxy tells it now. Texts and codes are as a stranger wrote them. */
export class RampOrder extends Value<{
  readonly flow: RampFlow;
  /** The app's own id of the order. */
  readonly externalTransactionId: string;
  readonly state: RampOrderState;
  /** MoonPay's id. */
  readonly id: string | null;
  readonly status: string | null;
  readonly cryptoCode: string | null;
  readonly cryptoAmount: Decimal | null;
  readonly fiatCode: string | null;
  readonly fiatAmount: Decimal | null;
  /** When a new price runs out. */
  readonly quoteExpiresAt: Date | null;
  readonly deposit: RampDeposit | null;
  /** The transaction in which MoonPay saw the coins of a sale. */
  readonly depositHash: string | null;
  readonly cryptoTransactionId: string | null;
  readonly failureReason: string | null;
  readonly updatedAt: Date | null;
}> {
  /** Throws a `FormatException` when it doesn't say which order it is, or how far. */
  static fromJson(json: JsonObject): RampOrder {
    const flow = new JsonRecord(json).nameOrNull('flow', rampFlows);
    if (flow === null) {
      throw new FormatException('Ramp order has no flow');
    }
    const externalTransactionId = rampStringFrom(json.externalTransactionId);
    if (externalTransactionId === null) {
      throw new FormatException('Ramp order has no externalTransactionId');
    }
    const state = RampOrderState.fromWire(json.state);
    if (state === null) {
      throw new FormatException(`Ramp order has an unknown state: ${`${json.state}`.slice(0, 40)}`);
    }
    return new RampOrder({
      flow,
      externalTransactionId,
      state,
      deposit: depositFrom(json.deposit),
      id: rampStringFrom(json.id),
      status: rampStringFrom(json.status),
      depositHash: rampStringFrom(json.depositHash),
      cryptoTransactionId: rampStringFrom(json.cryptoTransactionId),
      failureReason: rampStringFrom(json.failureReason),
      cryptoCode: rampStringFrom(json.cryptoCode)?.toLowerCase() ?? null,
      fiatCode: rampStringFrom(json.fiatCode)?.toLowerCase() ?? null,
      cryptoAmount: rampDecimalFrom(json.cryptoAmount),
      fiatAmount: rampDecimalFrom(json.fiatAmount),
      quoteExpiresAt: rampTimeFrom(json.quoteExpiresAt),
      updatedAt: rampTimeFrom(json.updatedAt),
    });
  }
}

function depositFrom(json: unknown): RampDeposit | null {
  const { address, tag }: JsonObject = isJsonObject(json) ? json : {};
  const payee = rampStringFrom(address);
  return payee === null ? null : { address: payee, tag: rampTagFrom(tag) };
}
