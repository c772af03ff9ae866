import { parseSolanaWireMessage } from './solana_message';
import { SolanaWireFormatException } from './solana_wire_reader';
import { parseSolanaWireTransaction } from './solana_wire_transaction';

/**
 * Whether bytes that a web page wants signed as a plain message are a transaction, which the signature would send off
 * unseen.
 */
export function readsAsSolanaTransaction(values: ArrayLike<number>): boolean {
  return (
    mayBeLaterVersion(values) ||
    parses(() => parseSolanaWireMessage(values)) ||
    parses(() => parseSolanaWireTransaction(values))
  );
}

/** Messages of versions to come can't be read, but they begin with their number. No text does. */
function mayBeLaterVersion(values: ArrayLike<number>): boolean {
  const first = values[0] ?? 0;
  return values.length > 64 && first > 0x80 && first < 0xff && !isUtf8(Uint8Array.from(values));
}

function isUtf8(bytes: Uint8Array): boolean {
  try {
    new TextDecoder('utf-8', { fatal: true }).decode(bytes);
    return true;
  } catch {
    return false;
  }
}

function parses(parse: () => unknown): boolean {
  try {
    parse();
    return true;
  } catch (error) {
    if (error instanceof SolanaWireFormatException) {
      return false;
    }
    throw error;
  }
}
