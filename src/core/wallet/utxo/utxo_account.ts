import type { DeviceClock } from '#/platform/clock/device_clock';
import { equals } from '#/toolkit/equality';
import { Turns } from '#/toolkit/turns';
import { nativeAsset } from '../../assets/native_asset';
import { WalletClosedException } from '../../error/exceptions';
import { AppLogger } from '../../utils/logger';
import { confirmationThresholdFor } from '../confirmation_threshold';
import { isLate, keptMs, missedMs } from '../payments/payment_under_way';
import { laterLedger } from './compute_ledger';
import { extendGaps } from './extend_gaps';
import { type GivenUpSend, LedgerReader } from './ledger_reader';
import type { ParsedTransaction } from './parsed_transaction';
import type { ScriptSource } from './script_source';
import type { InputSize } from './send_size';
import { emptyLedger, type UtxoLedger } from './utxo_ledger';
import type { UtxoNetwork } from './utxo_network';
import { type PendingSend, UtxoState } from './utxo_state';
import type { UtxoStateStore } from './utxo_state_store';

/** A payment that no server has listed for so long won't arrive, also when its sender was told that it was sent. */
const patienceMs = 3_600_000;
/** Nodes keep for two weeks what waits for a block. Until then what was given up has to be excluded. */
const memoryMs = 15 * 86_400_000;

interface UtxoAccountParts {
  readonly network: UtxoNetwork;
  readonly clock: DeviceClock;
  /** Of the kind of addresses that it has. */
  readonly inputSize: InputSize;
  readonly scripts: ScriptSource;
  readonly store: UtxoStateStore;
}

/** What a wallet has while it is open: what it learnt of the chain, and what follows from that. */
export class UtxoAccount {
  readonly inputSize: InputSize;
  readonly scripts: ScriptSource;
  readonly #parts: UtxoAccountParts;
  readonly #reader: LedgerReader;
  readonly #writes = new Turns();
  #state: UtxoState;
  #ledger = emptyLedger;
  #pendingSends: ReadonlyMap<string, ParsedTransaction> = new Map();
  #givenUp: ReadonlyMap<string, GivenUpSend> = new Map();
  #isScanned: boolean;
  /** Whether the last write got through. */
  #isSaved = true;
  #isClosed = false;

  /** The state must have its first addresses: see `extendGaps`. */
  constructor(parts: UtxoAccountParts, state: UtxoState) {
    this.#parts = parts;
    this.inputSize = parts.inputSize;
    this.scripts = parts.scripts;
    this.#reader = new LedgerReader(parts.network);
    this.#state = state;
    this.#isScanned = state.isScanned;
    if (this.refresh()) {
      void this.save();
    }
  }

  /** Another one takes its place when it turns out to be wrong, so compare it after a wait. */
  get state(): UtxoState {
    return this.#state;
  }

  /** A whole scan has reached the ledger. Before that, the chain may have more than the ledger shows. */
  get isScanned(): boolean {
    return this.#isScanned;
  }

  get ledger(): UtxoLedger {
    return this.#ledger;
  }

  /** By id: the sends that may still arrive, each behind those whose change it spends. */
  get pendingSends(): ReadonlyMap<string, ParsedTransaction> {
    return this.#pendingSends;
  }

  /** By id. */
  get givenUp(): ReadonlyMap<string, GivenUpSend> {
    return this.#givenUp;
  }

  /** In seconds since 1970. */
  get now(): number {
    return Math.trunc(this.#parts.clock.now() / 1000);
  }

  /** Reads the ledger anew. Gives whether a pending send has changed. */
  refresh(): boolean {
    const state = this.#state;
    const { now } = this;
    let hasChanged = false;
    for (const [txid, send] of state.pendingSends) {
      if (send.sentAt > (now + 1) * 1_000) {
        // The clock was set back. Else it would take that much longer to end.
        state.pendingSends.set(txid, { ...send, sentAt: now * 1_000 });
        hasChanged = true;
      }
    }
    const { givenUp, ledger, pendingSends } = this.#reader.read(state, now);
    this.#givenUp = givenUp;
    this.#ledger = ledger;
    this.#pendingSends = pendingSends;
    state.hasNews = false;
    return hasChanged;
  }

  /** Takes in what a scan has found, which got to its end. */
  async takeScan(): Promise<void> {
    this.refresh();
    this.#forgetEnded();
    this.#isScanned = true;
    await this.save();
  }

  /** Takes in blocks that have nothing for the wallet. */
  async takeBlocks(): Promise<void> {
    const { heights, tipHeight } = this.#state;
    // Nobody counts the confirmations of older payments, and the next scan finds the chain's end again. Many blocks can come
    // at once, so what counts is how many a payment had before them.
    const counted = confirmationThresholdFor(nativeAsset(this.#parts.network.coin));
    const isCounting = this.#ledger.transfers.some(({ confirmations }) => confirmations < counted);
    this.#ledger = laterLedger(this.#ledger, heights, tipHeight);
    if (isCounting || !this.#isSaved) {
      await this.save();
    }
  }

  /** The first address that nobody has paid yet. A file that names another one than the keys do is not believed. */
  async nextAddress(): Promise<string> {
    const { state } = this;
    const index = state.lastUsedIndex('receive') + 1;
    const stored = state.scripts.receive[index];
    if (!stored) {
      throw new Error('an account without a next address');
    }
    if (this.scripts.isOwn(stored)) {
      return stored.address;
    }
    const own = await this.scripts.again(stored);
    if (equals(stored, own)) {
      state.scripts.receive[index] = own;
    } else if (state === this.state) {
      const { displayName } = this.#parts.network.coin;
      AppLogger.e(
        `${displayName} cached receive address ${index} does not match its key; discarding the cached state`,
      );
      await this.startAnew();
    }
    return this.nextAddress();
  }

  /** Gives why it was not written, or null. What is lost can mostly be learnt again, so a failure is only logged. */
  save(): Promise<Error | null> {
    return this.#writes.take(() => this.#write());
  }

  /** Forgets all but the pending sends. A pass that runs works for nothing. */
  async startAnew(): Promise<void> {
    const state = new UtxoState(this.#state.account);
    await extendGaps(state, this.scripts);
    for (const [txid, send] of this.#state.pendingSends) {
      state.pendingSends.set(txid, send);
    }
    this.#state = state;
    this.#isScanned = false;
    this.refresh();
    await this.save();
  }

  /** Nothing is written afterwards: the file may be another wallet's by then, or gone. */
  async close(): Promise<void> {
    if (!this.#isClosed) {
      await this.#writes.take(async () => {
        this.#isClosed = true;
        await this.#parts.store.close();
      });
    }
  }

  /**
   * Ends the pending sends that don't arrive any more. Only a scan tells: before it, nobody knows that one has not
   * arrived. What a server lists stays until it is mined, and for a while: the next one may not know it, nor its sender.
   */
  #forgetEnded(): void {
    const { firstSeen: unmined, pendingSends, transactions } = this.#state;
    const now = this.now * 1_000;
    let hasEnded = false;
    for (const [txid, send] of pendingSends) {
      const isListed = transactions.has(txid);
      const keptFor = isListed ? keptMs(send) : memoryMs;
      if (!isListed && send.fate !== 'failed') {
        const missed = this.#missed(send, now);
        hasEnded ||= missed.fate !== send.fate;
        pendingSends.set(txid, missed);
      } else if (send.fate !== 'open' && !unmined.has(txid) && now - send.sentAt >= keptFor) {
        pendingSends.delete(txid);
      } else if (isListed) {
        const fate = send.fate === 'failed' ? 'open' : send.fate; // It can arrive after all.
        pendingSends.set(txid, { ...send, fate, missedAt: null });
      }
    }
    if (hasEnded) {
      this.refresh(); // Its coins are free.
    }
  }

  /** What becomes of a send that no server lists. */
  #missed(send: PendingSend, now: number): PendingSend {
    const missedAt = Math.min(send.missedAt ?? now, now); // The clock can be set back.
    // A coin that is gone may be back with the next scan, after an undone block.
    const isOver = this.#pendingSends.has(send.txId)
      ? now - missedAt >= (isLate(send, now) ? missedMs : patienceMs)
      : send.missedAt !== null;
    // Should it arrive after all, whoever orders the same again has to hear of it.
    return isOver ? { ...send, fate: 'failed', sentAt: now, isUnclear: true } : { ...send, missedAt };
  }

  async #write(): Promise<Error | null> {
    const { network, store } = this.#parts;
    if (this.#isClosed) {
      return new WalletClosedException(`${network.coin.displayName} wallet closed`);
    }
    try {
      await store.write(this.#state);
      this.#isSaved = true;
      return null;
    } catch (error) {
      this.#isSaved = false;
      AppLogger.w(`${network.coin.displayName} state not saved: ${error}`);
      return error as Error;
    }
  }
}
