/*
 * Plays the server side of swaps within Zano: it lists pairs, prices an offer, remembers it under
 * a random id and later completes the wallet's signed proposal. The terms are kept here and
 * compared on acceptance, so the proposal alone never decides what is exchanged. Settings shared
 * with the other desks can make it refuse, or answer with something else than it has stored.
 * Offers live in memory only, for as long as the desk does.
 */
import { randomBytes } from 'node:crypto';
import type { Asset } from '#/core/assets/asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { decimalToAtomic } from '#/core/money/decimal_to_atomic';
import { CuratedSwapAssets } from '#/core/swaps/curated_swap_assets';
import type {
  WireAcceptance,
  WireAccepted,
  WireDollarPair,
  WireOffer,
  WireOfferRequest,
  WireOtherPair,
} from '#/features/swap/data/server/swap_server_wire';
import { EngineRefusal } from '../../host/engines/engine_refusal';
import type { ZanoTrader } from '../zano/zano_trader';
import type { DeskParts } from './provider_desk';
import { SwapRefusal, type SwapRequest, type SwapRoutes } from './swap_request';

/**
 * An offer can be accepted for one minute after it was made.
 */
const offerLifeMs = 60_000;
/**
 * 50 basis points are 0.5 %.
 */
const feeBps = 50;

const { bchx, bnbx, btcx, daix, ethx, solx, tdUsd, tonx, zano } = VerifiedAssets;
const dollarPairs: readonly Asset[] = [zano, btcx, ethx, bchx, tonx, solx, bnbx, daix];
const otherPairs = [btcx, ethx, solx].map((asset) => [zano, asset] as const);
const all = [...dollarPairs, tdUsd];

/** The other side of swaps within Zano. */
export class ZanoDesk {
  /**
   * Asked anew at each acceptance, because there may be no trader yet when the desk is made.
   */
  readonly #trader: () => ZanoTrader | null;
  readonly #parts: Omit<DeskParts, 'chains'>;
  readonly #offers = new Map<string, WireOffer>();

  constructor(trader: () => ZanoTrader | null, parts: Omit<DeskParts, 'chains'>) {
    this.#trader = trader;
    this.#parts = parts;
  }

  /**
   * This field is set up before the constructor's body runs. That works because the handlers read
   * `#trader` and `#parts` only when they are called.
   */
  readonly routes: SwapRoutes = {
    'get-possible-swaps': (): readonly WireDollarPair[] => dollarPairs.map(nameOf),
    'get-possible-other-swaps': (): readonly WireOtherPair[] =>
      otherPairs.map(([one, counter]) => ({
        ...nameOf(one),
        assetNameCounter: counter.ticker,
        assetIdCounter: counter.id,
      })),
    'request-swap-offer': (request) => this.#offer(request),
    'request-other-swap-offer': (request) => this.#offer(request),
    'accept-swap-offer': ({ body }) => this.#accept(body as WireAcceptance),
  };

  #offer({ body }: SwapRequest): WireOffer | SwapRefusal {
    const { userReceiveAsset, userSendAmount, userSendAsset } = body as WireOfferRequest;
    // Tickers match in any case. An unknown one gives undefined, which the check below turns into
    // a refusal.
    const [from, to] = [userSendAsset, userReceiveAsset].map((ticker) =>
      all.find((asset) => asset.ticker.toLowerCase() === ticker.toLowerCase()),
    );
    const sides = [from, to].map((asset) => CuratedSwapAssets.byKey(`${asset?.ticker}:ZANO`));
    const [sent, received] = sides;
    const given = from && decimalToAtomic(userSendAmount, from.decimals);
    // `!given` covers both an amount that can't be read and zero.
    if (!from || !to || !sent || !received || from === to || !given) {
      return new SwapRefusal(`${userSendAmount} ${userSendAsset} can't become ${userReceiveAsset}`);
    }
    const output = this.#parts.prices.output(given, { from: sent, to: received, feeBps });
    // A tiny amount can round down to nothing after price and fee.
    if (output === 0n) {
      return new SwapRefusal('The amount is too small');
    }
    // Amounts travel as strings, since JSON has no bigint. `askedFor` has the last word on what
    // the user must send.
    const offer: WireOffer = {
      id: randomBytes(6).toString('hex'),
      toUserAsset: to.id,
      toUserAmountBigInt: `${output}`,
      toServerAsset: from.id,
      toServerAmountBigInt: `${this.#parts.orders.askedFor(given)}`,
      expiryTime: Date.now() + offerLifeMs,
    };
    this.#offers.set(offer.id, offer);
    // The stored offer stays honest and only the answer changes: its two assets trade places while
    // the amounts stay. A wallet that checks its offers should notice.
    return this.#parts.lie() === 'another'
      ? { ...offer, toUserAsset: offer.toServerAsset, toServerAsset: offer.toUserAsset }
      : offer;
  }

  /** Each offer once. */
  async #accept({ id, rawProposalHex }: WireAcceptance): Promise<WireAccepted | SwapRefusal> {
    const offer = this.#offers.get(id);
    const trader = this.#trader();
    if (!offer || !trader) {
      return new SwapRefusal('There is no such offer');
    }
    const { fate } = this.#parts.orders;
    // This refusal and the next come before the offer is removed, so they don't use it up.
    if (Number(offer.expiryTime) <= Date.now() || fate === 'expires') {
      return new SwapRefusal('The offer has expired');
    }
    if (fate === 'refunds') {
      return new SwapRefusal('The server is out of this asset');
    }
    // Removed before the wait below, so that a second request with the same id can't be accepted
    // while the first is in progress.
    this.#offers.delete(id);
    try {
      // Seen from the desk: it takes what the user sends and gives what the user receives.
      const txId = await trader.accept(rawProposalHex, {
        takes: { assetId: offer.toServerAsset, amount: BigInt(offer.toServerAmountBigInt) },
        gives: { assetId: offer.toUserAsset, amount: BigInt(offer.toUserAmountBigInt) },
      });
      this.#parts.tell(`${id}: swapped within Zano in ${txId}`);
      return { tx_id: txId, status: 'success' };
    } catch (error) {
      if (error instanceof EngineRefusal) {
        // The engine has refused, so the offer may be tried again with a better proposal. After
        // any other error it stays gone, as the outcome is unknown.
        this.#offers.set(id, offer);
        return new SwapRefusal(error.message);
      }
      throw error;
    }
  }
}

const nameOf = ({ id, ticker }: Asset): WireDollarPair => ({ assetName: ticker, assetId: id });
