import { AppLogger } from '../../utils/logger';
import type { TransferPurpose } from '../wallet_transfer';
import { readTronReceipt, type TronReceipt } from './tron_receipt';
import type { TronRpc } from './tron_rpc_client';

/** Something that this wallet signed and the history doesn't list yet. */
export interface TronLocalSend {
  readonly txId: string;
  readonly assetId: string;
  readonly amount: bigint;
  readonly purpose: TransferPurpose | null;
  readonly quotedFeeSun: bigint;
  readonly expiresAtMs: number;
  /** By the wall clock. */
  readonly createdAt: number;
  readonly isToSelf: boolean;
  /** Null until it is mined. */
  readonly receipt: TronReceipt | null;
}

/** Follows the wallet's own transactions until the history lists them, or they can't be mined any more. */
export class TronLocalSends {
  readonly #sends = new Map<string, TronLocalSend>();

  /** In the order in which they were signed. */
  get all(): readonly TronLocalSend[] {
    return [...this.#sends.values()];
  }

  add(send: Omit<TronLocalSend, 'receipt'>): void {
    if (!this.#sends.has(send.txId)) {
      this.#sends.set(send.txId, { ...send, receipt: null });
    }
  }

  remove(txId: string): void {
    this.#sends.delete(txId);
  }

  /**
   * Gives whether one was mined or is lost. `headTimeMs` was read before: a payment of the very last moment would pass for
   * lost otherwise.
   */
  async poll(rpc: TronRpc, headTimeMs: number): Promise<boolean> {
    let hasChanged = false;
    for (const send of this.all.filter(({ receipt }) => receipt === null)) {
      const { expiresAtMs, txId } = send;
      const receipt = await readTronReceipt(rpc, txId);
      if (!this.#sends.has(txId)) {
        continue; // The history has it now.
      }
      if (receipt) {
        const end = receipt.hasFailed ? ` but failed (${receipt.outcome})` : '';
        AppLogger.i(`TRON: ${txId} mined in ${receipt.blockNumber}${end}`);
        this.#sends.set(txId, { ...send, receipt });
        hasChanged = true;
      } else if (headTimeMs >= expiresAtMs) {
        AppLogger.w(`TRON: ${txId} expired without being mined; dropped`);
        this.#sends.delete(txId);
        hasChanged = true;
      }
    }
    return hasChanged;
  }
}
