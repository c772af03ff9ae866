import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import { base58 } from '@scure/base';
import type { AppPreferences } from '#/core/preferences/stored_keys';
import { AppLogger } from '#/core/utils/logger';
import { parseSolanaWireTransaction } from '#/core/wallet/solana/wire/solana_wire_transaction';

const key = 'solana_signed_for_pages_v1';
/** Nobody approves more while a block still counts. */
const mostKept = 100;

/**
 * What pages had signed. Many send it themselves, and one that has lost the answer builds the same anew, for a later block:
 * then both can arrive. Pages lose it above all when the app ends, so it outlives that.
 */
export class SignedForPages {
  readonly #preferences: AppPreferences;

  constructor(preferences: AppPreferences) {
    this.#preferences = preferences;
  }

  /** Comes before the signature. Never fails: a full disk is no reason not to sign. */
  async add(transaction: Uint8Array): Promise<void> {
    const { blockhash, order } = partsOf(transaction);
    const others = this.#entries.filter((entry) => !entry.startsWith(order));
    try {
      await this.#preferences.setStringList(key, [...others, `${order} ${blockhash}`].slice(-mostKept));
    } catch (error) {
      AppLogger.w(`What a page had signed could not be noted: ${error}`);
    }
  }

  /** The block that an earlier one names which does the same. Null: there was none, or it is this very one, which can't arrive twice. */
  earlierBlockhash(transaction: Uint8Array): string | null {
    const { blockhash, order } = partsOf(transaction);
    const earlier = this.#entries.find((entry) => entry.startsWith(order))?.slice(order.length + 1);
    return earlier === undefined || earlier === blockhash ? null : earlier;
  }

  /** Each with what it does, which nobody can read from it, and the block that it names. */
  get #entries(): readonly string[] {
    return this.#preferences.getStringList(key) ?? [];
  }
}

function partsOf(transaction: Uint8Array) {
  const { message, messageBytes } = parseSolanaWireTransaction(transaction);
  const blockhash = message.recentBlockhash;
  const rest = bytesToHex(messageBytes).replace(bytesToHex(base58.decode(blockhash)), '');
  return { blockhash, order: bytesToHex(sha256(utf8ToBytes(rest))) };
}
