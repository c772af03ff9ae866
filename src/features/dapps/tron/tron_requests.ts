import type { TronEarlierFate } from '#/core/wallet/tron/tron_contracts';
import type { TronFeeQuote } from '#/core/wallet/tron/tron_fee_quote';
import type { DeviceClock } from '#/platform/clock/device_clock';
import { DappApprovalRequest, type DappRequester } from '../frame/dapp_approval_request';
import type { ProviderPrompter } from '../frame/provider_bridge';
import type { DappMessageRequest, DappTokenRequest } from '../frame/provider_requests';
import type { TronDappTransaction } from './decode_tron_dapp_transaction';

/** The page still has to send it. */
const sendingMs = 5_000;

interface PricedTransaction extends Pick<TronDappTransaction, 'intent'> {
  readonly raw: Pick<TronDappTransaction['raw'], 'expirationMs'>;
  readonly quote: TronFeeQuote;
  readonly earlier?: TronTransactionApproval['earlier'];
  readonly isRepeated?: boolean;
  readonly clock: Pick<DeviceClock, 'now'>;
}

/** A site wants a transaction signed, which it then sends itself. */
export class TronTransactionApproval extends DappApprovalRequest {
  readonly #clock: Pick<DeviceClock, 'now'>;
  readonly intent: TronDappTransaction['intent'];
  readonly quote: TronFeeQuote;
  /** What became of one that does the same and was signed before. Null: there was none. */
  readonly earlier: TronEarlierFate | null;
  /** The person has approved about the same before. */
  readonly isRepeated: boolean;
  readonly #expirationMs: number;

  constructor(
    requester: DappRequester,
    { clock, earlier = null, intent, isRepeated = false, quote, raw }: PricedTransaction,
  ) {
    super(requester);
    this.#clock = clock;
    this.#expirationMs = raw.expirationMs;
    this.intent = intent;
    this.quote = quote;
    this.earlier = earlier;
    this.isRepeated = isRepeated;
  }

  /** In milliseconds. */
  get remaining(): number {
    return Math.max(0, this.#timeLeft);
  }

  /** A signature would be good for nothing. */
  get isExpired(): boolean {
    return this.#timeLeft < 0;
  }

  get #timeLeft(): number {
    return this.#expirationMs - this.#clock.now() - sendingMs;
  }
}

export interface TronPrompter extends ProviderPrompter {
  askToSignMessage(request: DappMessageRequest): Promise<boolean | null>;
  askToSignTransaction(request: TronTransactionApproval): Promise<boolean | null>;
  askToAddToken(request: DappTokenRequest): Promise<boolean | null>;
}
