/*
 * Swaps one Zano asset for another through a swap server, with the open wallet's signature. An
 * offer's id and amounts run through it: getQuote checks the server's offer and wraps it in a
 * SwapQuote, generateProposal has the wallet turn that quote into a raw proposal, and acceptSwap
 * hands the proposal back under the same id. Errors inside attempt come out as failures in a
 * Result. The only state kept between calls is the graph of pairs, which getPairs refills from two
 * lists.
 */
import { Env } from '#/config/env';
import type { Asset } from '#/core/assets/asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { ServerException } from '#/core/error/exceptions';
import { failureOf } from '#/core/error/failure_of';
import { ServerFailure, UnexpectedFailure } from '#/core/error/failures';
import { attempt, fail, ok, type Result } from '#/core/error/result';
import { TransactionFailure } from '#/core/error/transaction_errors';
import { atomicToDecimal } from '#/core/money/atomic_to_decimal';
import { ZanoProtocol } from '#/core/money/coin_protocol';
import { orderedTransaction } from '#/core/payments/ordered_transaction';
import { CuratedSwapAssets } from '#/core/swaps/curated_swap_assets';
import { SwapAssetCatalog } from '#/core/swaps/swap_asset_catalog';
import { AppLogger } from '#/core/utils/logger';
import { TtlCache } from '#/core/utils/ttl_cache';
import type { WalletEngineOps, ZanoSwapOps } from '#/core/wallet/wallet_capabilities';
import type { DeviceClock } from '#/platform/clock/device_clock';
import { isAgreedSwapAmount } from '../../domain/amounts/is_agreed_swap_amount';
import type { SwapPair } from '../../domain/native/swap_pair';
import { SwapPairGraph } from '../../domain/native/swap_pair_graph';
import { SwapQuote } from '../../domain/native/swap_quote';
import type {
  SwapProposal,
  SwapRepository,
  SwapResult,
  SwapToAccept,
} from '../../domain/native/swap_repository';
import { UnreadableAnswerException } from '../../domain/unreadable_answer_exception';
import type { SwapAcceptance } from './read_server_answers';
import type { SwapQuoteClient } from './swap_quote_client';

const pairsLifeMs = 30_000;
/** Of an offer. */
const shortestLifeMs = 30_000;

/**
 * Pick narrows the wallet to two calls: one builds the proposal, the other runs after the server
 * has accepted it.
 */
interface SwapRepositoryParts {
  readonly client: SwapQuoteClient;
  readonly swaps: Pick<ZanoSwapOps, 'generateIonicSwapProposal'>;
  readonly engine: Pick<WalletEngineOps, 'store'>;
  readonly clock: DeviceClock;
}

export class SwapRepositoryImpl implements SwapRepository {
  readonly #parts: SwapRepositoryParts;
  /**
   * Holds a single graph, since getPairs asks under one fixed key.
   */
  readonly #pairs: TtlCache<SwapPairGraph>;

  constructor(parts: SwapRepositoryParts) {
    this.#parts = parts;
    this.#pairs = new TtlCache(parts.clock, pairsLifeMs);
  }

  getPairs(): Promise<Result<SwapPairGraph>> {
    return attempt(
      () => this.#pairs.getOrAsk('', () => this.#askForPairs()),
      (error) => failureOf(error, ServerFailure, 'Swap pairs load failed', UnexpectedFailure),
    );
  }

  /**
   * The amount is in atomic units of pair.from. An offer becomes a quote only if both asset ids
   * and the amount to send fit the request.
   */
  getQuote(amount: bigint, pair: SwapPair): Promise<Result<SwapQuote>> {
    const { client, clock } = this.#parts;
    const { from, involvesTdusd, to } = pair;
    return attempt(
      async () => {
        // Tickers go out but asset ids come back, which is why the ids are compared below.
        const wanted = {
          userSendAsset: from.ticker,
          userReceiveAsset: to.ticker,
          userSendAmount: atomicToDecimal(amount, from.decimals),
        };
        const offer = await (involvesTdusd ? client.fetchQuote(wanted) : client.fetchOtherQuote(wanted));
        const { expiresAt, id, toServerAmount, toServerAsset, toUserAmount, toUserAsset } = offer;
        // The offer is worded from both ends: what goes to the server is what the user sends, so
        // it must be pair.from.
        if (toServerAsset !== from.id || toUserAsset !== to.id) {
          throw new UnreadableAnswerException('Swap offer asset ids do not match the requested pair');
        }
        // With 12 decimals the offer may differ by 10 ** (12 - 8) = 10,000 atomic units; with 8 or
        // fewer, by one. An offered amount of zero is refused.
        if (!isAgreedSwapAmount({ asked: amount, decimals: from.decimals, offered: toServerAmount })) {
          throw new ServerException(
            'The swap server quoted a different amount than the one entered. Try again, or enter another amount.',
          );
        }
        // Keeps the server's amount rather than the entered one, so that the proposal is built on
        // the offer's exact figures.
        return new SwapQuote({
          pair,
          sendAmount: toServerAmount,
          receiveAmount: toUserAmount,
          counterpartyAddress: counterpartyAddress(),
          // It was made just now, whatever a phone says whose clock is ahead. The server takes no old one.
          expiresAt: expiresAt > clock.now() ? expiresAt : clock.now() + shortestLifeMs,
          offerId: id,
        });
      },
      (error) => failureOf(error, ServerFailure, 'Swap quote failed', UnexpectedFailure),
    );
  }

  /**
   * All terms come from the quote, so the proposal gives and receives exactly what the offer says.
   * The offer's id is passed along because acceptSwap needs both.
   */
  generateProposal(quote: SwapQuote): Promise<Result<SwapProposal>> {
    const { counterpartyAddress: destination, offerId, pair, receiveAmount, sendAmount } = quote;
    return attempt(
      async () => ({
        rawProposalHex: await this.#parts.swaps.generateIonicSwapProposal({
          destination,
          fee: ZanoProtocol.feeAtomic,
          giveAmount: sendAmount,
          giveAssetId: pair.from.id,
          receiveAmount,
          receiveAssetId: pair.to.id,
        }),
        offerId,
      }),
      (error) => failureOf(error, TransactionFailure, 'Generating swap proposal failed'),
    );
  }

  /**
   * Null is neither success nor failure: either the payment wasn't built, or sending was cut
   * short. Callers have to handle it apart from a failed Result.
   */
  async acceptSwap({ payment, proposal, record }: SwapToAccept): Promise<Result<SwapResult> | null> {
    const { client } = this.#parts;
    const { offerId: id, rawProposalHex } = proposal;
    // Checked before the payment is built, since without an id the server couldn't be told which
    // offer is meant.
    if (id === '') {
      return fail(new TransactionFailure('Swap offer id missing; re-quote and retry'));
    }
    // Set from inside the transaction, because the server's status is in its answer and not in the
    // transaction id that the callback returns. If it is still null after sending, the result has
    // the outcome's id and a null status.
    let accepted: SwapAcceptance | null = null;
    const built = await payment.build(async () =>
      orderedTransaction(async () => {
        // Acceptance comes first: if it throws, nothing is stored. Storing catches its own errors,
        // so it can't make an accepted swap look failed.
        accepted = await client.acceptSwapOffer({ id, rawProposalHex });
        await this.#store();
        return accepted.txId;
      }),
    );
    // Sends only what was built; a falsy build ends in the null below.
    const outcome = built && (await payment.send(record));
    if (!outcome || outcome.kind === 'cutShort') {
      return null;
    }
    return outcome.kind === 'sent'
      ? ok(accepted ?? { txId: outcome.txId, status: null })
      : fail(failureOf(outcome.error, TransactionFailure, 'Accepting swap failed'));
  }

  /**
   * If either request throws, there is no graph at all, not one with half of the pairs.
   */
  async #askForPairs(): Promise<SwapPairGraph> {
    const { client } = this.#parts;
    const withDollars = await client.getPossibleSwaps();
    const others = await client.getPossibleOtherSwaps();
    // Rows of the first list name only the asset that trades against tdUSD, so tdUSD is put in
    // once, and only if there is such a row. Rows of the second list name both sides. An asset
    // found in several rows is passed on each time.
    return new SwapPairGraph([
      ...(withDollars.length > 0 ? [VerifiedAssets.tdUsd] : []),
      ...withDollars.flatMap(({ assetId, assetName }) => assetsOf(assetId, assetName)),
      ...others.flatMap(({ assetId, assetIdCounter, assetName, assetNameCounter }) => [
        ...assetsOf(assetId, assetName),
        ...assetsOf(assetIdCounter, assetNameCounter),
      ]),
    ]);
  }

  /** The swap is made, whatever comes of this. */
  async #store(): Promise<void> {
    try {
      await this.#parts.engine.store();
    } catch (error) {
      AppLogger.w(`Swap store() after accept failed (non-fatal): ${error}`);
    }
  }
}

/** None for a stranger under the name of an asset that the app knows: people would be paid in worthless coins. */
function assetsOf(id: string, ticker: string): Asset[] {
  // A ticker that isn't curated passes with whatever id it has. A curated one passes only with its
  // own id; otherwise the empty list makes flatMap drop the asset.
  const known = CuratedSwapAssets.byKey(`${ticker}:ZANO`);
  return known && known.assetId !== id ? [] : [SwapAssetCatalog.assetFor(id, ticker)];
}

/**
 * Read for each quote, not in the constructor, so a missing address fails quotes while pairs can
 * still be listed.
 */
function counterpartyAddress(): string {
  if (Env.tdSwapServerAddress === '') {
    throw new ServerException('Swap server address is not configured (set TD_SWAP_SERVER_ADDRESS)');
  }
  return Env.tdSwapServerAddress;
}
