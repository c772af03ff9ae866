import type { PaymentUnderWay } from '../payments/payment_under_way';
import type { AddressScript, KeyChain } from './address_script';

/** A transaction of one address, as Electrum lists it. */
export interface HistoryEntry {
  /** 0 or below while it is unconfirmed: -1 says that a transaction before it is too. */
  readonly height: number;
  readonly txid: string;
}

/** A payment that was handed to the network, until the network lists it. */
export interface PendingSend extends PaymentUnderWay {
  readonly raw: string;
  /** When a scan first missed it at a server, in milliseconds since 1970. Null: the last one found it, or there was none. */
  readonly missedAt: number | null;
}

/** What a wallet has learnt of the chain. All of it can be learnt again, but for the pending sends. */
export class UtxoState {
  /** By chain, from index 0 on without gaps. */
  readonly scripts: Readonly<Record<KeyChain, AddressScript[]>>;
  /** By script hash. Null: the address has no history. No entry: the server was never asked. */
  readonly statuses = new Map<string, string | null>();
  readonly histories = new Map<string, readonly HistoryEntry[]>();
  /** By id, in hexadecimal: all that the histories name. */
  readonly transactions = new Map<string, string>();
  /** By height, in seconds since 1970. */
  readonly blockTimes = new Map<number, number>();
  /** By id, for unconfirmed transactions. */
  readonly firstSeen = new Map<string, number>();
  readonly pendingSends = new Map<string, PendingSend>();
  tipHeight = 0;
  /** Something changed since the ledger was last computed. Isn't stored. */
  hasNews = true;

  constructor(
    /** Tells whose it is, see `accountTag`. */
    readonly account: string,
    scripts: Partial<Record<KeyChain, AddressScript[]>> = {},
  ) {
    this.scripts = { receive: scripts.receive ?? [], change: scripts.change ?? [] };
  }

  get allScripts(): readonly AddressScript[] {
    return [...this.scripts.receive, ...this.scripts.change];
  }

  /** By the id of a transaction. */
  get heights(): ReadonlyMap<string, number> {
    return new Map([...this.histories.values()].flat().map(({ height, txid }) => [txid, height]));
  }

  /** A server was asked for every address. */
  get isScanned(): boolean {
    return this.allScripts.every(({ scriptHash }) => this.statuses.has(scriptHash));
  }

  /** -1 when no address of the chain was ever used. */
  lastUsedIndex(chain: KeyChain): number {
    return this.scripts[chain].findLastIndex(
      ({ scriptHash }) => (this.statuses.get(scriptHash) ?? null) !== null,
    );
  }
}
