/** What the bridge answers, beside the questions in `bridge_wire.ts`. Amounts are decimal texts in whole units. */

/** To a question for an exact output. */
export interface WireExactEstimate {
  readonly exactOutput: true;
  readonly inputAsset: string;
  readonly inputNetwork: string;
  readonly inputAmount: string;
  readonly outputAsset: string;
  readonly outputNetwork: string;
  readonly estimatedOutput: string;
  readonly bridgeFee: string;
  /** Of payouts on Zano, in atomic units, as `minDaiOut`. */
  readonly minUsdcOut?: string;
  readonly minDaiOut?: string;
  /** Of payouts in ZANO: signed by the bridge. */
  readonly exactQuote?: string;
  /** Milliseconds since 1970. */
  readonly exactQuoteExpiresAt?: number;
}

export interface WireRoute {
  /** On Zano. What is paid there goes this route. */
  readonly integratedAddress: string;
  readonly paymentId: string;
  readonly sourceAmount?: string;
  readonly destinationAmount?: string;
  /** Milliseconds since 1970. */
  readonly quoteExpiresAt?: number;
}

export interface WireRouteSessions {
  readonly swapSessions: readonly { readonly id: number; readonly depositTxId: string }[];
}

export interface WireSession {
  /** 0 to 3: from the deposit to the payout. Below 0: failed. */
  readonly status: number;
  readonly counterChainTxId: string;
  readonly destinationChain: string;
  /** In atomic units of the deposit. */
  readonly depositAmount: string;
  /** In units of 6 places; of coins in atomic units. */
  readonly deliveredAmount: string;
}

/** Of a deposit that was credited on Zano. */
export interface WireSettlement {
  /** As in a session. */
  readonly status: number;
  readonly zanoTxid: string;
  readonly asset: 'TDUSD' | 'ZANO';
  readonly amount: string;
}

/** A coin's deposit has "received" and the coin's name too: "receivedBtc". */
export interface WireCoinDeposit {
  readonly status: 'WAITING' | 'SEEN' | 'CONFIRMED';
  readonly address: string;
  /** Of a Monero address. */
  readonly paymentId?: string;
  readonly zanoAddress: string;
  readonly destinationChain: string;
  readonly destinationAsset: string;
  readonly txid?: string;
  readonly settlements: readonly {
    readonly paid: boolean;
    readonly swapUuid: string;
    readonly tdusdCredit: string;
  }[];
}

export interface WireApplicationData {
  /** A SubjectPublicKeyInfo in base64. */
  readonly rsaPublicKey: string;
  readonly routerContractV2: string;
  readonly tronDepositRouter: string;
  readonly usdt0Composer: string;
}

export interface WireBridgeStatus {
  readonly open: boolean;
  readonly payoutsOpen: boolean;
  /** Tickers. */
  readonly coinDeposits: readonly string[];
  readonly coinPayouts: readonly string[];
}

export interface WirePayoutToken {
  readonly symbol: string;
  readonly address: string;
  readonly decimals: number;
}

export interface WireDepositToken extends WirePayoutToken {
  readonly chain: string;
  readonly poolType: string;
  readonly feeTier: number;
  readonly tickSpacing: number;
  readonly requiresZeroReset: boolean;
}
