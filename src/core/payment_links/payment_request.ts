import { Value } from '#/toolkit/value';
import type { CoinType } from '../coins/coin_type';

/** Why a request can't be paid as it stands. The last two are found by the scanner, not by the parser. */
export type PaymentRequestProblem =
  | 'malformed'
  | 'invalidAmount'
  | 'invalidMemo'
  | 'memoNotAllowed'
  | 'multipleRecipients'
  | 'unsupportedRequirement'
  | 'unknownNetwork'
  | 'walletConnect'
  | 'walletConnectOutdated'
  | 'walletConnectMalformed';

interface PaymentRequestFields {
  /** Empty when the request names no recipient or can't be paid. */
  address: string;
  /** Never empty. */
  memo: string | null;
  /** Keys that a Solana merchant finds the payment by. */
  references: readonly string[];
  problem: PaymentRequestProblem | null;
  /** Decimal text in whole units. Only Zcash, Solana and the "value" of Ethereum are checked, others are raw. */
  amount: string | null;
  /** In units of the requested token: digits, or what the link has in their place. */
  atomicAmount: string | null;
  assetId: string | null;
  /** The asset as the link names it, by ticker or contract. Given only where there is no `assetId`. */
  assetTicker: string | null;
  /** The chain that the link belongs to; null for a plain address. */
  coin: CoinType | null;
  /** EIP-155 id of the network that an Ethereum link asks for; 0 when it is unreadable. */
  chainId: number | null;
  /** What the link asks for when that isn't a plain payment, in lower case. */
  action: string | null;
}

/** What a pasted, typed or scanned recipient says. */
export class PaymentRequest extends Value<PaymentRequestFields> {
  static readonly empty = new PaymentRequest({
    address: '',
    memo: null,
    references: [],
    problem: null,
    amount: null,
    atomicAmount: null,
    assetId: null,
    assetTicker: null,
    coin: null,
    chainId: null,
    action: null,
  });

  get isSupported(): boolean {
    return this.action === null || this.action === 'send';
  }

  /** For logs: without the memo's text. */
  override toString(): string {
    const { address, amount, atomicAmount, assetId, assetTicker, coin, chainId, action } = this;
    const shown = {
      address,
      amount,
      atomicAmount,
      assetId,
      assetTicker,
      coin,
      chainId,
      action,
      memo: this.memo && `<${this.memo.length} chars>`,
      references: this.references.length,
      problem: this.problem && `PaymentRequestProblem.${this.problem}`,
    };
    const fields = Object.entries(shown).map(([name, value]) => `${name}: ${value}`);
    return `PaymentRequest(${fields.join(', ')})`;
  }
}
