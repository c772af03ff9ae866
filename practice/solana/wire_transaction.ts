/*
 * Turns the base64 text of a transaction into its decoded parts. readWireTransaction checks
 * encoding and size, then decodes, and reports what goes wrong as an RpcError with code -32602.
 * wireTransactionOf does the second half and also serves callers that hold a decoded transaction
 * already.
 */
import {
  type Address,
  type CompiledTransactionMessage,
  type CompiledTransactionMessageWithLifetime,
  getBase58Decoder,
  getCompiledTransactionMessageDecoder,
  getTransactionDecoder,
  type Transaction,
} from '@solana/kit';
import { RpcError } from '../servers/json_rpc';

/**
 * Keeps only the kinds of message with a list of instructions, the same ones that the check in
 * wireTransactionOf lets through.
 */
type Message = Extract<CompiledTransactionMessage, { readonly instructions: unknown }> &
  CompiledTransactionMessageWithLifetime;

/** What fits into one packet of the network. */
const longestTransaction = 1232;

/** A transaction as it came. */
export interface WireTransaction {
  /** Its first one, which names it everywhere. */
  readonly signature: string;
  readonly signatures: readonly string[];
  readonly transaction: Transaction;
  readonly message: Message;
}

export function readWireTransaction(text: unknown, encoding: unknown): WireTransaction {
  if (typeof text !== 'string' || encoding !== 'base64') {
    throw new RpcError(-32602, 'This node reads transactions in base64 only');
  }
  const bytes = Buffer.from(text, 'base64');
  // The limit counts decoded bytes: 1232 of them take 1644 characters of base64.
  if (bytes.length > longestTransaction) {
    throw new RpcError(
      -32602,
      `decoded transaction too large: ${bytes.length} bytes (max: ${longestTransaction} bytes)`,
    );
  }
  try {
    const transaction = getTransactionDecoder().decode(bytes);
    return wireTransactionOf(transaction);
  } catch (error) {
    throw new RpcError(-32602, `failed to deserialize the transaction: ${(error as Error).message}`);
  }
}

export function wireTransactionOf(transaction: Transaction): WireTransaction {
  const message = getCompiledTransactionMessageDecoder().decode(transaction.messageBytes);
  if (!('instructions' in message)) {
    throw new TypeError(`Transactions of version ${message.version} are unknown here`);
  }
  // A signature that is still missing is null and becomes 64 zero bytes, in base58 a row of 64
  // ones, so the others keep their places.
  const signatures = Object.values(transaction.signatures).map((signature) =>
    getBase58Decoder().decode(signature ?? new Uint8Array(64)),
  );
  return { signature: signatures[0] ?? '', signatures, transaction, message };
}

/** The addresses that it takes from lookup tables, in the network's order. */
export interface LoadedAddresses {
  readonly writable: readonly Address[];
  readonly readonly: readonly Address[];
}
