import { bytesToHex } from '@noble/hashes/utils.js';
import { base58 } from '@scure/base';
import { parseSolanaWireTransaction } from '#/core/wallet/solana/wire/solana_wire_transaction';

/**
 * What pages had signed. Many send it themselves, and one that has lost the answer builds the same anew, for a later block:
 * then both can arrive.
 */
export class SignedForPages {
  /** Of each the block that it names, by what it does. */
  readonly #blockhashes = new Map<string, string>();

  add(transaction: Uint8Array): void {
    const { blockhash, order } = partsOf(transaction);
    this.#blockhashes.set(order, blockhash);
  }

  /** Of an earlier one that does the same. Null: there was none, or it is this very one, which can't arrive twice. */
  earlierBlockhash(transaction: Uint8Array): string | null {
    const { blockhash, order } = partsOf(transaction);
    const earlier = this.#blockhashes.get(order);
    return earlier === undefined || earlier === blockhash ? null : earlier;
  }
}

function partsOf(transaction: Uint8Array) {
  const { message, messageBytes } = parseSolanaWireTransaction(transaction);
  const blockhash = message.recentBlockhash;
  return { blockhash, order: bytesToHex(messageBytes).replace(bytesToHex(base58.decode(blockhash)), '') };
}
