import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { JsonRecord } from '#/core/utils/json_record';
import { FormatException } from '#/toolkit/format_exception';
import { Value } from '#/toolkit/value';
import type { Decimal } from './decimal';
import { type RampEnvironment, rampEnvironments } from './ramp_environment';
import { rampDecimalFrom, rampStringFrom } from './ramp_json';

/** In whole units of the money that the configuration is for. */
export interface RampBuyLimits {
  readonly minFiat: Decimal;
  readonly maxFiat: Decimal;
}

/** In whole coins. */
export interface RampSellLimits {
  readonly min: Decimal;
  readonly max: Decimal;
  /** How many digits after the point MoonPay takes. Null: it doesn't say. */
  readonly precision: number | null;
}

export interface RampAssetLimits {
  readonly buy: RampBuyLimits | null;
  readonly sell: RampSellLimits | null;
}

/** What MoonPay offers where the user is, for one kind of money. */
export class RampConfig extends Value<{
  readonly environment: RampEnvironment;
  /** Three letters in lower case. */
  readonly fiat: string;
  readonly buyAllowed: boolean;
  readonly sellAllowed: boolean;
  readonly country: string | null;
  readonly state: string | null;
  /** By MoonPay's code of the asset. */
  readonly assets: ReadonlyMap<string, RampAssetLimits>;
}> {
  /** Throws a `FormatException` when it doesn't say which mode or money it is for. */
  static fromJson(json: JsonObject): RampConfig {
    const environment = new JsonRecord(json).nameOrNull('environment', rampEnvironments);
    if (environment === null) {
      throw new FormatException('Ramp config has no environment');
    }
    const fiat = rampStringFrom(json.fiat)?.toLowerCase();
    if (fiat?.length !== 3) {
      throw new FormatException('Ramp config has no fiat');
    }
    const assets = isJsonObject(json.assets) ? Object.entries(json.assets) : [];
    return new RampConfig({
      environment,
      fiat,
      buyAllowed: json.buyAllowed === true,
      sellAllowed: json.sellAllowed === true,
      country: rampStringFrom(json.country),
      state: rampStringFrom(json.state),
      assets: new Map(
        assets.flatMap(([code, limits]) =>
          isJsonObject(limits)
            ? [[code, { buy: buyLimitsFrom(limits.buy), sell: sellLimitsFrom(limits.sell) }] as const]
            : [],
        ),
      ),
    });
  }

  buyLimits(code: string): RampBuyLimits | null {
    return this.assets.get(code)?.buy ?? null;
  }

  sellLimits(code: string): RampSellLimits | null {
    return this.assets.get(code)?.sell ?? null;
  }
}

function buyLimitsFrom(json: unknown): RampBuyLimits | null {
  const range = isJsonObject(json) ? rangeFrom(json.minFiat, json.maxFiat) : null;
  return range && { minFiat: range.min, maxFiat: range.max };
}

function sellLimitsFrom(json: unknown): RampSellLimits | null {
  const { max, min, precision }: JsonObject = isJsonObject(json) ? json : {};
  const range = rangeFrom(min, max);
  const isPrecision = typeof precision === 'number' && Number.isInteger(precision) && precision >= 0;
  return range && { ...range, precision: isPrecision ? precision : null };
}

function rangeFrom(lower: unknown, upper: unknown): { readonly min: Decimal; readonly max: Decimal } | null {
  const min = rampDecimalFrom(lower);
  const max = rampDecimalFrom(upper);
  return min && max && !max.isBelow(min) ? { min, max } : null;
}
