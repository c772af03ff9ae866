/**
 * What the server of swaps within Zano is sent and what it answers, in its own words. Readers trust none of these types.
 *
 * GET /get-possible-swaps, GET /get-possible-other-swaps, POST /request-swap-offer, POST /request-other-swap-offer and
 * POST /accept-swap-offer
 */

/** Every answer may come in one. Any other status than 200 is a refusal, whatever the HTTP status says. */
export interface WireEnvelope<Payload> {
  readonly status: number;
  readonly message?: string;
  readonly payload?: Payload;
}

/** An asset that trades against tdUSD. */
export interface WireDollarPair {
  readonly assetName: string;
  readonly assetId: string;
}

export interface WireOtherPair extends WireDollarPair {
  readonly assetNameCounter: string;
  readonly assetIdCounter: string;
}

export interface WireOfferRequest {
  /** A ticker, as `userReceiveAsset`. */
  readonly userSendAsset: string;
  readonly userReceiveAsset: string;
  /** In whole units. */
  readonly userSendAmount: string;
}

/** Amounts are in atomic units. */
export interface WireOffer {
  readonly id: string;
  /** An asset id, as `toServerAsset`. */
  readonly toUserAsset: string;
  readonly toUserAmountBigInt: string | number;
  readonly toServerAsset: string;
  readonly toServerAmountBigInt: string | number;
  /** Milliseconds since the epoch. */
  readonly expiryTime: string | number;
}

export interface WireAcceptance {
  /** Of the offer. */
  readonly id: string;
  readonly rawProposalHex: string;
}

/** In place of it, the id alone may come as a text. */
export interface WireAccepted {
  readonly tx_id: string;
  readonly status?: string;
}
