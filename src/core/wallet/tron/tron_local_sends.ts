import { AppLogger } from '../../utils/logger';
import type { TronLocalSend } from './tron_local_send';
import type { TronLocalSendStore } from './tron_local_send_store';
import { readTronReceipt } from './tron_receipt';
import type { TronRpc } from './tron_rpc_client';

/** After so long the history has it, also where nobody has read so far back. */
const longestUnlistedMs = 86_400_000;

type NewSend = Omit<TronLocalSend, 'receipt'>;

/**
 * Follows the wallet's own transactions until the history lists them, or they can't be mined any more. They are on the
 * disk too, so that the next opening of the wallet knows of them.
 */
export class TronLocalSends {
  readonly #store: TronLocalSendStore;
  readonly #sends = new Map<string, TronLocalSend>();
  /** What is being handed over. The activity doesn't show it, because a node may refuse it. */
  readonly #leaving = new Map<string, TronLocalSend>();

  constructor(store: TronLocalSendStore) {
    this.#store = store;
  }

  /** In the order in which they were signed. */
  get all(): readonly TronLocalSend[] {
    return [...this.#sends.values()];
  }

  /** Takes up what was on its way when the wallet was last open. */
  async open(): Promise<void> {
    for (const send of await this.#store.read()) {
      this.#sends.set(send.txId, send);
    }
  }

  /** When the chain stops taking what was sent for this wish without a clear answer. Null: there is no such thing. */
  unansweredUntil(key: string): number | null {
    const unanswered = this.all.findLast((send) => send.unansweredKey === key && send.receipt === null);
    return unanswered?.expiresAtMs ?? null;
  }

  /** Before it leaves: the app can end before anybody has answered. */
  async announce(send: NewSend): Promise<void> {
    this.#leaving.set(send.txId, { ...send, receipt: null });
    await this.#save();
  }

  /** It has left, or may have. */
  add(send: NewSend): void {
    const { txId, unansweredKey } = send;
    const known = this.#sends.get(txId);
    this.#leaving.delete(txId);
    this.#sends.set(txId, known ? { ...known, unansweredKey } : { ...send, receipt: null });
    void this.#save();
  }

  remove(txId: string): void {
    const wasLeaving = this.#leaving.delete(txId);
    if (this.#sends.delete(txId) || wasLeaving) {
      void this.#save();
    }
  }

  /**
   * Gives whether one was mined or is lost. `headTimeMs` was read before: a payment of the very last moment would pass for
   * lost otherwise.
   */
  async poll(rpc: TronRpc, headTimeMs: number): Promise<boolean> {
    let hasChanged = false;
    for (const { expiresAtMs, txId } of this.all.filter(({ receipt }) => receipt === null)) {
      const receipt = await readTronReceipt(rpc, txId);
      const send = this.#sends.get(txId);
      if (!send) {
        continue; // The history has it now.
      }
      if (receipt && headTimeMs < expiresAtMs + longestUnlistedMs) {
        const end = receipt.hasFailed ? ` but failed (${receipt.outcome})` : '';
        AppLogger.i(`TRON: ${txId} mined in ${receipt.blockNumber}${end}`);
        this.#sends.set(txId, { ...send, receipt });
        hasChanged = true;
      } else if (headTimeMs >= expiresAtMs) {
        AppLogger.w(
          `TRON: ${txId} ${receipt ? 'was mined long ago' : 'expired without being mined'}; dropped`,
        );
        this.remove(txId);
        hasChanged = true;
      }
    }
    return hasChanged;
  }

  /** Waits until the disk has them all. */
  settled(): Promise<void> {
    return this.#store.settled();
  }

  #save(): Promise<void> {
    return this.#store.write(() => [...this.#sends.values(), ...this.#leaving.values()]);
  }
}
