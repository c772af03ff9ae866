/*
 * Asks the bridge's router and the USDT contract on TRON for what a deposit depends on, and turns
 * the answers into checked numbers. `preflight` comes first and tells whether deposits are
 * possible at all; `quote` then prices a given note, `requireDelivery` judges the price, and
 * `quotedDepositData` makes the call data from it. It only reads from the chain: sending is left
 * to the caller.
 */
import { ServerException } from '#/core/error/exceptions';
import { TransactionException } from '#/core/error/transaction_errors';
import { AppLogger } from '#/core/utils/logger';
import { decodeAbiUint } from '#/core/wallet/accounts/abi_answers';
import { trc20AllowanceData, trc20BalanceOfData } from '#/core/wallet/tron/trc20_call_data';
import type { TronWallet } from '#/core/wallet/tron/tron_wallet';
import { TindralDollarBridge } from '../../../domain/bridge/tindral_dollar_bridge';
import { addressIn, wordAt } from '../abi_words';
import { priceMoved } from '../bridge_deposit_checks';
import { composeMessage, tronDepositData, tronRouterQuestions } from './tron_router_calls';

/** What the router says about a deposit now. */
export interface TronRouterQuote {
  /** What arrives on Ethereum. */
  readonly received: bigint;
  /** For the message that crosses over, in sun. */
  readonly fee: bigint;
  /**
   * The largest amount that the router takes now, in the same units as the deposit, where
   * 1_000_000 is one USDT.
   */
  readonly max: bigint;
}

interface Contracts {
  readonly router: string;
  readonly token: string;
}

/**
 * The same pair has to go into the quote and the deposit, because the fee is asked for exactly
 * this message.
 */
interface Crossing {
  readonly amount: bigint;
  readonly envelope: Uint8Array;
}

/** What the chain itself says about a deposit into the bridge's router. */
export class TronBridgeRouter {
  /**
   * Narrowed to `callContract`, so nothing in this class can sign or send.
   */
  readonly #wallet: Pick<TronWallet, 'callContract'>;
  readonly #contracts: Contracts;

  constructor(wallet: Pick<TronWallet, 'callContract'>, contracts: Contracts) {
    this.#wallet = wallet;
    this.#contracts = contracts;
  }

  /** Throws when the bridge takes nothing now. Gives the largest note that it takes; null when nobody knows of a limit. */
  async preflight(composer: string): Promise<bigint | null> {
    const { maxPayloadBytes, paused, recipient } = tronRouterQuestions;
    // Asked at once. The answers keep the order of the list, so the names on the left must follow
    // it. A failed question gives null instead of rejecting, so that each one can be judged
    // separately below.
    const [isPaused, recipientAnswer, mostBytes] = await Promise.all(
      [paused, recipient, maxPayloadBytes].map((data) => this.#answerTo(data)),
    );
    const pausedNumber = decodeAbiUint(isPaused ?? '');
    // Silence isn't taken as "not paused": without a readable answer the deposit stops.
    if (pausedNumber === null) {
      throw new ServerException("The bridge's TRON router did not answer whether it is paused");
    }
    if (pausedNumber !== 0n) {
      throw new TransactionException('Bridge deposits from TRON are paused right now — try again later');
    }
    // The note names `composer` as its Ethereum account, so the router must send the dollars to
    // that same contract. A missing answer must not match either.
    if (!TindralDollarBridge.sameEvmAddress(addressIn(recipientAnswer ?? '') ?? '', composer)) {
      throw new ServerException(
        "The bridge's TRON router does not send to the contract the bridge names — nothing was deposited",
      );
    }
    // Unlike the two answers above, this one may be missing. The caller gets null and goes on
    // without a known limit.
    return decodeAbiUint(mostBytes ?? '');
  }

  async quote({ amount, envelope }: Crossing): Promise<TronRouterQuote> {
    const data = tronRouterQuestions.quote(amount, composeMessage(envelope));
    const answer = await this.#wallet.callContract({ contract: this.#contracts.router, data });
    if (answer.isReverted) {
      throw new TransactionException(
        withReason("The bridge's TRON router could not price this deposit", answer.message),
      );
    }
    // The answer holds three words in a fixed order: what arrives, the fee and the limit. If one
    // can't be read, the whole quote is refused.
    const received = wordAt(answer.resultHex, 0);
    const fee = wordAt(answer.resultHex, 1);
    const max = wordAt(answer.resultHex, 2);
    if (received === null || fee === null || max === null) {
      throw new ServerException(
        "The bridge's TRON router answered its quote in a form this wallet can't read",
      );
    }
    // The fee becomes the call value of the deposit, so a zero is treated as no quote rather than
    // as a free crossing.
    if (fee === 0n) {
      throw new ServerException("The bridge's TRON router did not quote its LayerZero fee");
    }
    return { received, fee, max };
  }

  balance(owner: string): Promise<bigint> {
    return this.#read(trc20BalanceOfData(owner), 'your USDT balance');
  }

  /**
   * The spender is the router, since it is the router that takes the USDT from the owner.
   */
  allowance(owner: string): Promise<bigint> {
    return this.#read(trc20AllowanceData(owner, this.#contracts.router), 'the USDT allowance');
  }

  /**
   * A revert and an unreadable number end alike, in an exception. Neither may pass for 0, which
   * would look like an empty balance or a missing allowance. Errors thrown by the call itself go
   * through unchanged.
   */
  async #read(data: string, what: string): Promise<bigint> {
    const answer = await this.#wallet.callContract({ contract: this.#contracts.token, data });
    const number = answer.isReverted ? null : decodeAbiUint(answer.resultHex);
    if (number === null) {
      throw new TransactionException(withReason(`The TRON node couldn't read ${what}`, answer.message));
    }
    return number;
  }

  /** Null: the router doesn't say. */
  async #answerTo(data: string): Promise<string | null> {
    try {
      const answer = await this.#wallet.callContract({ contract: this.#contracts.router, data });
      // A revert counts as no answer, just like a call that throws.
      return answer.isReverted ? null : answer.resultHex;
    } catch (error) {
      AppLogger.d(`Bridge: no answer of the TRON router: ${error}`);
      return null;
    }
  }
}

/** Throws when the router doesn't take so much, or too little would arrive. */
export function requireDelivery(
  { max, received }: TronRouterQuote,
  amount: bigint,
  minReceived: bigint,
): void {
  // The limit itself is still allowed. It is checked first, so that too large an amount is
  // reported as such and not as a moved price.
  if (amount > max) {
    throw new TransactionException(`The bridge takes at most ${inCents(max)} USDT from TRON right now`);
  }
  if (received === 0n) {
    throw new TransactionException('This amount is too small to cross from TRON');
  }
  if (received < minReceived) {
    throw priceMoved();
  }
}

/** The call that deposits what was quoted. At an exact rate no less than `minReceived` may arrive. */
export function quotedDepositData(
  { amount, envelope }: Crossing,
  { received }: TronRouterQuote,
  minReceived: bigint,
): string {
  // Leaves 0.1% of room for the price to move, rounded down: 100_000_000 gives 99_900_000. A
  // `minReceived` of 99_950_000 is higher and wins; a `minReceived` of 0 leaves the usual floor.
  const usual = (received * 999n) / 1000n;
  return tronDepositData({ amount, envelope, minAmount: minReceived > usual ? minReceived : usual });
}

function withReason(text: string, reason: string | null): string {
  return reason ? `${text}: ${reason}` : text;
}

/** Two places, rounded down. */
function inCents(usdt: bigint): string {
  // Padding keeps a digit before the point: 1_234_567 becomes 123 and "1.23", while 50_000 becomes
  // 5, then "005" and "0.05". Rounding down keeps the limit shown from exceeding the real one.
  const cents = `${usdt / 10_000n}`.padStart(3, '0');
  return `${cents.slice(0, -2)}.${cents.slice(-2)}`;
}
