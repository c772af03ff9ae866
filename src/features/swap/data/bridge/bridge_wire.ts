/**
 * What the dollar bridge is sent, in its own words, below "/tindral-swap". An answer is `{ status: 200, payload }` or the
 * payload alone; a refusal is `{ status, message, payload? }`. Any field of an answer can be missing or false, so readers
 * trust none.
 *
 * GET /rates, /status, /application-data, /withdrawal-tokens and /deposit-tokens, POST /fee-estimate and
 * /initiate-swap-route, GET /swap-route/:paymentId?after=, /swap-session/:depositTxId and /zano-side-uuid/:uuid,
 * POST /:coin/deposit-address, GET /:coin/deposit/:id, POST /wallet-query-address
 */
export interface WireAffiliate {
  readonly affiliateAddress: string;
  readonly affiliateFee: number;
}

/** Assets and networks are in capitals: "TDUSD" on "ZANO", "USDT" on "TRON". */
interface WireBridgePair {
  readonly inputAsset: string;
  readonly inputNetwork: string;
  readonly outputNetwork: string;
  readonly outputAsset?: string;
}

/** What an amount brings, in whole units. */
export interface WireFeeEstimateQuestion extends WireBridgePair, Partial<WireAffiliate> {
  readonly amount: number;
}

/** What has to be paid so that exactly this arrives. */
export interface WireExactEstimateQuestion extends WireBridgePair, WireAffiliate {
  readonly outputAmount: number;
}

/** Opens a payout route, to which the source asset is paid on Zano. */
export interface WireRouteRequest extends WireAffiliate {
  /** "ETHEREUM", "TRON", or a coin's chain. */
  readonly destinationChain: string;
  readonly destinationAccount: string;
  /** A token's contract, or a coin's ticker. */
  readonly destinationAsset: string;
  /** The id of an asset on Zano. */
  readonly sourceAsset: string;
  /** There when exactly this is to arrive. */
  readonly destinationAmount?: string;
}

/** Asks for an address that takes a coin and pays tdUSD for it. */
export interface WireDepositAddressRequest {
  readonly zanoAddress: string;
  readonly destinationAsset: 'TDUSD';
}
