import { NetworkException, ServerException } from '#/core/error/exceptions';
import { TransactionException } from '#/core/error/transaction_errors';
import type { DeviceClock } from '#/platform/clock/device_clock';
import type { BridgeDeposit } from '../../domain/bridge/bridge_deposit';
import type { BridgeDepositRoute } from '../../domain/bridge/bridge_deposit_route';
import { ZanoPayoutEstimate } from '../../domain/bridge/estimates/zano_payout_estimate';
import { TindralDollarBridge } from '../../domain/bridge/tindral_dollar_bridge';
import { exactAmountText, wholeUnits } from './bridge_amounts';
import { BridgeExactEstimate, exactQuestion } from './bridge_exact_estimate';
import { isBridgeRefusal } from './bridge_server_exception';
import type { TindralDollarBridgeClient } from './tindral_dollar_bridge_client';
import { verifyZanoPayee } from './verify_zano_payee';

/** An exact payout has no more places on Zano. */
export const exactPlaces = 4;
/** A deposit takes so long until the bridge sees it. */
const shortestQuoteMs = 120_000;

/** What is asked of the bridge before a deposit. Each check throws when nothing should be deposited. */
export class BridgeDepositChecks {
  readonly #client: TindralDollarBridgeClient;
  readonly #clock: DeviceClock;

  constructor(client: TindralDollarBridgeClient, clock: DeviceClock) {
    this.#client = client;
    this.#clock = clock;
  }

  /** Gives the payee, without blanks: it is always the one whom the user named. */
  verifyDestination(address: string, symbol: string): Promise<string> {
    return verifyZanoPayee(this.#client, { address, symbol, Refusal: TransactionException });
  }

  /** The bridge's terms for an exact payout, if the amount still covers it. Null: any amount may arrive. */
  async exactDepositQuote(
    { amount, exactOutput, to }: Pick<BridgeDeposit, 'amount' | 'exactOutput' | 'to'>,
    route: BridgeDepositRoute,
  ): Promise<BridgeExactEstimate | null> {
    if (exactOutput === null) {
      return null;
    }
    const request = {
      outputAmount: exactAmountText(exactOutput, to.decimals, exactPlaces),
      inputAsset: route.symbol,
      inputNetwork: route.chain,
      outputNetwork: 'ZANO',
      outputAsset: TindralDollarBridge.payoutAssetFor(to),
    };
    const answer = await this.#client.fetchFeeEstimate(exactQuestion(request)).catch((error) => {
      throw refusedOr(
        error,
        'The bridge could not price the exact amount — nothing was deposited, try again',
      );
    });
    const estimate = BridgeExactEstimate.parse(answer, request, this.#clock.now());
    if (estimate.inputAtomic(route.decimals) > amount) {
      throw priceMoved();
    }
    this.requireExactQuoteTime(estimate);
    return estimate;
  }

  /** A quote has to live until the deposit is there. */
  requireExactQuoteTime({ exactQuoteExpiresAt: end }: BridgeExactEstimate): void {
    if (end !== null && end - this.#clock.now() < shortestQuoteMs) {
      throw new TransactionException(
        'The fixed quote expired while the deposit was being prepared, so nothing was deposited. Try again.',
      );
    }
  }

  /** For payouts in ZANO, of which the bridge has only so much. */
  async enforceZanoCap(amount: bigint, route: BridgeDepositRoute): Promise<void> {
    const question = {
      amount: wholeUnits(amount, route.decimals),
      inputAsset: route.symbol,
      inputNetwork: route.chain,
      outputNetwork: 'ZANO',
      outputAsset: 'ZANO',
    };
    const answer = await this.#client.fetchFeeEstimate(question).catch((error) => {
      throw refusedOr(
        error,
        'The bridge could not confirm the ZANO payout limit — nothing was deposited, try again',
      );
    });
    const estimate = ZanoPayoutEstimate.fromEstimate(answer);
    if (!estimate) {
      throw new ServerException(
        'The bridge did not answer the ZANO payout limit — nothing was deposited, try again',
      );
    }
    if (estimate.isBlocked) {
      throw new TransactionException(estimate.blockedMessage);
    }
  }
}

export function priceMoved(): TransactionException {
  return new TransactionException(
    'The price moved and this amount no longer covers the exact receive amount, so nothing was deposited. Go back and get a new quote.',
  );
}

/** The bridge's own refusal, or the text for a bridge that gives no proper answer. */
function refusedOr(error: unknown, text: string): unknown {
  if (isBridgeRefusal(error)) {
    return new TransactionException(error.message);
  }
  if (error instanceof ServerException) {
    return new ServerException(text, error.statusCode);
  }
  return error instanceof NetworkException ? new NetworkException(text) : error;
}
