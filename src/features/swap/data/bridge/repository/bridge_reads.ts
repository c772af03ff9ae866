/*
 * Answers what the bridge takes and pays now, through one client and one clock. The rates are
 * remembered for a minute, the status for fifteen seconds and the payout list for ten minutes,
 * while estimates go out anew with each call. A failed read of the rates or an estimate reaches
 * the caller. A failed read of the status or the list becomes null when it is an AppException, so
 * callers must tell "unknown" from "no".
 */
import { AppException, ServerException } from '#/core/error/exceptions';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import type { JsonObject } from '#/core/utils/json_object';
import { AppLogger } from '#/core/utils/logger';
import { TtlCache } from '#/core/utils/ttl_cache';
import type { DeviceClock } from '#/platform/clock/device_clock';
import type { BridgeCoin } from '../../../domain/bridge/bridge_coin';
import {
  destinationsFromRegistry,
  type TindralDollarBridgeDestination,
} from '../../../domain/bridge/payout_destinations';
import { TindralDollarBridge } from '../../../domain/bridge/tindral_dollar_bridge';
import { wholeUnits } from '../bridge_amounts';
import { affiliate, type BridgeExactRequest } from '../bridge_exact_estimate';
import type { TindralDollarBridgeClient } from '../tindral_dollar_bridge_client';
import { BridgeRates } from './bridge_rates';

/** What is swapped, in the bridge's own words. */
export interface BridgeWords extends Omit<BridgeExactRequest, 'outputAmount'> {
  /** The estimate counts the share that we get. Others are told without it. */
  readonly countsShare: boolean;
}

type Destinations = ReadonlyMap<string, TindralDollarBridgeDestination>;

const ratesLifeMs = 60_000;
const statusLifeMs = 15_000;
const destinationsLifeMs = 600_000;
/**
 * After a failed read of the list, calls go without it until this much time has passed. At 29,999
 * ms the request is still skipped, at 30,000 ms it is made again.
 */
const pauseAfterFailureMs = 30_000;

/** What the bridge says about itself. It is remembered for a while, because people type. */
export class BridgeReads {
  readonly client: TindralDollarBridgeClient;
  readonly clock: DeviceClock;
  readonly #rates: TtlCache<BridgeRates>;
  readonly #status: TtlCache<JsonObject>;
  readonly #destinations: TtlCache<Destinations>;
  /**
   * Minus infinity makes the time since the last failure infinite, so the first read isn't held
   * back even on a clock that stands at 0.
   */
  #destinationsFailedAt = Number.NEGATIVE_INFINITY;

  constructor(client: TindralDollarBridgeClient, clock: DeviceClock) {
    this.client = client;
    this.clock = clock;
    this.#rates = new TtlCache(clock, ratesLifeMs);
    this.#status = new TtlCache(clock, statusLifeMs);
    this.#destinations = new TtlCache(clock, destinationsLifeMs);
  }

  rates(): Promise<BridgeRates> {
    // A "buy" that isn't positive makes the constructor throw, so such rates reject here and no
    // caller gets to divide by them.
    return this.#rates.getOrAsk('', async () => new BridgeRates(await this.client.fetchRates()));
  }

  /** Whether the bridge takes the coin now, or pays it out. Null: nobody knows. */
  async isCoinOpen(
    { symbol }: BridgeCoin,
    isDeposit: boolean,
    { isAsked = false } = {},
  ): Promise<boolean | null> {
    const status = await this.#readStatus(isAsked);
    if (!status) {
      return null;
    }
    // Symbols are trimmed and upper-cased before they are compared, so " btc" counts as BTC. A
    // flag that is missing or isn't exactly true gives false, not null: the status was read and
    // doesn't say yes.
    const coins = isDeposit ? status.coinDeposits : status.coinPayouts;
    return (
      Array.isArray(coins) &&
      coins.some((coin) => `${coin}`.trim().toUpperCase() === symbol) &&
      status.open === true &&
      (isDeposit || status.payoutsOpen === true)
    );
  }

  /** The token in which the bridge pays this out. Null: it doesn't. */
  async destinationFor(from: SwapAsset, to: SwapAsset): Promise<TindralDollarBridgeDestination | null> {
    if (!TindralDollarBridge.isPayoutSource(from)) {
      return null;
    }
    // Null here means that the list doesn't serve this token or can't be read, and then the
    // shipped table decides. A list that was read has the last word: a token it lacks gives null,
    // without a look at the table.
    const listed = TindralDollarBridge.registryServes(to) ? await this.#listedDestinations() : null;
    return listed ? (listed.get(to.key) ?? null) : TindralDollarBridge.destinationFor(from, to);
  }

  /** What an amount brings. */
  estimate({ countsShare, outputAsset, ...pair }: BridgeWords, amount: bigint, decimals: number) {
    return this.client.fetchFeeEstimate({
      amount: wholeUnits(amount, decimals),
      ...pair,
      ...(outputAsset !== null && { outputAsset }),
      ...(countsShare && affiliate),
    });
  }

  async #readStatus(isAsked: boolean): Promise<JsonObject | null> {
    // Who asks expressly skips the remembered status, but the new answer is still put in the cache
    // for the others.
    const known = isAsked ? null : this.#status.get('');
    if (known) {
      return known;
    }
    try {
      const status = await this.client.fetchStatus();
      this.#status.put('', status);
      return status;
    } catch (error) {
      AppLogger.w(`TindralDollar bridge status unavailable: ${onlyAppException(error)}`);
      return null;
    }
  }

  /** Null: the bridge's list can't be read now. */
  async #listedDestinations(): Promise<Destinations | null> {
    const known = this.#destinations.get('');
    if (known) {
      return known;
    }
    if (this.clock.elapsed() - this.#destinationsFailedAt < pauseAfterFailureMs) {
      return null;
    }
    try {
      const value = destinationsFromRegistry(await this.client.fetchWithdrawalTokens());
      // An empty list counts as a failure. If it were remembered, each token that the list serves
      // would be refused for ten minutes, with no fallback to the table.
      if (value.size === 0) {
        throw new ServerException('TindralDollar bridge sent an empty payout-token registry');
      }
      this.#destinations.put('', value);
      return value;
    } catch (error) {
      // Noted before the error is looked at, so the pause also starts when onlyAppException throws
      // the error on.
      this.#destinationsFailedAt = this.clock.elapsed();
      AppLogger.w(
        `TindralDollar bridge payout registry unavailable; quoting from the shipped table: ${onlyAppException(error)}`,
      );
      return null;
    }
  }
}

/** Anything else is a mistake of ours, and nothing to go on with. */
export function onlyAppException(error: unknown): AppException {
  if (error instanceof AppException) {
    return error;
  }
  throw error;
}
