import { bytesToHex } from '@noble/hashes/utils.js';
import { addressRules } from '#/core/address/address_rules';
import { explorer } from '#/core/address/block_explorer';
import { decodeCheckedBase58 } from '#/core/address/codecs/decode_base58';
import { CoinType } from '#/core/coins/coin_type';
import type { JsonObject } from '#/core/utils/json_object';

interface BridgeCoinTraits {
  /** What the bridge calls its network. */
  readonly chain: string;
  readonly label: string;
  /** Places with which limits are told. */
  readonly limitDecimals: number;
  /** Addresses of these forms can be paid. */
  readonly payouts: RegExp;
}

const any = /^/;
const unifiedZcash = /^u1/;
const integratedMonero = 19;
const paymentIdStart = 65;
/** Payouts of any coin may be told with so many places. */
const reportedDecimals = 6;

/** The coins that the dollar bridge takes and pays out itself. There is one instance of each. */
export class BridgeCoin {
  static readonly btc = new BridgeCoin(CoinType.bitcoin, {
    chain: 'BITCOIN',
    label: 'Bitcoin',
    limitDecimals: 8,
    payouts: any,
  });
  static readonly xmr = new BridgeCoin(CoinType.monero, {
    chain: 'MONERO',
    label: 'Monero',
    limitDecimals: 6,
    payouts: any,
  });
  static readonly zec = new BridgeCoin(CoinType.zcash, {
    chain: 'ZCASH',
    label: 'Zcash',
    limitDecimals: 8,
    payouts: /^(?:u1|zs1|t[13])/,
  });
  static readonly values: readonly BridgeCoin[] = [BridgeCoin.btc, BridgeCoin.xmr, BridgeCoin.zec];

  static forKey(key: string): BridgeCoin | null {
    return BridgeCoin.values.find(({ assetKey }) => assetKey === key) ?? null;
  }

  static forChain(chain: string): BridgeCoin | null {
    return BridgeCoin.values.find((coin) => coin.chain === chain) ?? null;
  }

  /** Null: the order isn't a deposit of a coin. */
  static decodeDepositOrderId(id: string): { readonly coin: BridgeCoin; readonly depositId: string } | null {
    const coin = BridgeCoin.values.find(({ orderStart }) => id.startsWith(orderStart));
    return coin ? { coin, depositId: id.slice(coin.orderStart.length) } : null;
  }

  readonly symbol: string;
  readonly decimals: number;
  readonly chain: string;
  readonly label: string;
  readonly limitDecimals: number;
  readonly #payouts: RegExp;

  private constructor(
    readonly coinType: CoinType,
    { payouts, ...traits }: BridgeCoinTraits,
  ) {
    this.symbol = coinType.ticker;
    this.decimals = coinType.decimals;
    this.chain = traits.chain;
    this.label = traits.label;
    this.limitDecimals = traits.limitDecimals;
    this.#payouts = payouts;
  }

  get assetKey(): string {
    return `${this.symbol}:${this.symbol}`;
  }

  /** In paths, and at the beginning of some fields. */
  get path(): string {
    return this.symbol.toLowerCase();
  }

  /** Within fields: "minBtcDepositTdusd". */
  get fieldStem(): string {
    return this.symbol.charAt(0) + this.symbol.slice(1).toLowerCase();
  }

  private get orderStart(): string {
    return `${this.path}-deposit:`;
  }

  encodeDepositOrderId(depositId: string): string {
    return this.orderStart + depositId;
  }

  /** What the bridge knows a deposit by. */
  depositIdOf({ address, paymentId }: JsonObject): string | null {
    return `${(this === BridgeCoin.xmr ? paymentId : address) ?? ''}`.trim() || null;
  }

  /** Whether the bridge can pay the coin there. One mistyped character is enough for a no. */
  async isPayoutAddress(address: string): Promise<boolean> {
    return this.hasPayoutForm(address) && (await this.#isAddress(address));
  }

  /** For addresses of the coin: not every kind of them can be paid. */
  hasPayoutForm(address: string): boolean {
    return this.#payouts.test(address);
  }

  /** Whether what is paid to the address counts for this deposit. */
  async isDepositFor(address: string, depositId: string): Promise<boolean> {
    if (!(await this.#isAddress(address))) {
      return false;
    }
    if (this === BridgeCoin.xmr) {
      const bytes = decodeCheckedBase58(address);
      return bytes?.[0] === integratedMonero && bytesToHex(bytes.subarray(paymentIdStart)) === depositId;
    }
    return address === depositId && (this !== BridgeCoin.zec || unifiedZcash.test(address));
  }

  explorerUrl(txId: string): string {
    return explorerUrlFor(this.coinType, txId);
  }

  /**
   * What was paid out, in atomic units. The bridge tells it in those, or with 6 places: the one near what was `expected`, in
   * whole coins, is meant.
   */
  deliveredAtomic(delivered: unknown, expected: number): bigint | null {
    const text = `${delivered ?? ''}`.trim();
    if (!/^\d+$/.test(text) || !(expected > 0 && Number.isFinite(expected))) {
      return null;
    }
    const reported = BigInt(text);
    const candidates = [reported, reported * 10n ** BigInt(this.decimals - reportedDecimals)];
    const isNear = (amount: bigint) => {
      const coins = Number(amount) / 10 ** this.decimals;
      return coins >= expected / 2 && coins <= expected * 2;
    };
    return candidates.find((amount) => amount > 0n && isNear(amount)) ?? null;
  }

  async #isAddress(address: string): Promise<boolean> {
    const { canonical } = await addressRules[this.coinType.name]();
    return canonical(address) !== null;
  }
}

/** Empty when there is nothing to show, or no page that does. */
export function explorerUrlFor(coin: CoinType, txId: string): string {
  const page = explorer(coin);
  return txId !== '' && page.exists ? page.txUri(encodeURIComponent(txId)) : '';
}
