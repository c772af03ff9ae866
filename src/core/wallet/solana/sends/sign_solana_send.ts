/*
 * Signs with the key derived from an account's phrase, either a whole Solana send or plain bytes.
 * For a send, the signer's address is also the payer, so the message can be built only after the
 * key is known.
 */
import { ed25519 } from '@noble/curves/ed25519.js';
import { base58 } from '@scure/base';
import {
  assertIsFullySignedTransaction,
  getBase64EncodedWireTransaction,
  type SignatureBytes,
} from '@solana/kit';
import { addressOfKey, type SolanaAccountPhrase, solanaSigningKey } from '../keys/solana_keys';
import type { SolanaInstructionOrder } from './solana_instructions';
import { solanaSendMessage } from './solana_send_message';

/**
 * The payer is left out because it follows from `account`.
 */
export interface SolanaSigningOrder extends Omit<SolanaInstructionOrder, 'payer'> {
  readonly account: SolanaAccountPhrase;
  readonly blockhash: string;
}

export interface SignedSolanaSend {
  /** The whole transaction in Base64. */
  readonly encoded: string;
  /**
   * In Base58. It also identifies the transaction on the network, so it is known before anything
   * is sent.
   */
  readonly signature: string;
  readonly signer: string;
}

export async function signSolanaSend({
  account,
  blockhash,
  ...order
}: SolanaSigningOrder): Promise<SignedSolanaSend> {
  const key = await solanaSigningKey(account);
  const signer = addressOfKey(key);
  const transaction = solanaSendMessage({ ...order, payer: signer }, blockhash);
  // The signature covers the message bytes only; the transaction then carries it under the
  // signer's address.
  const signature = ed25519.sign(Uint8Array.from(transaction.messageBytes), key);
  const signed = {
    ...transaction,
    signatures: { ...transaction.signatures, [signer]: signature as SignatureBytes },
  };
  // Throws if the message requires a signer other than the payer, since only one signature is
  // filled in.
  assertIsFullySignedTransaction(signed);
  return { encoded: getBase64EncodedWireTransaction(signed), signature: base58.encode(signature), signer };
}

export interface SignedSolanaBytes {
  readonly signature: Uint8Array;
  readonly signer: string;
}

export async function signSolanaBytes({
  account,
  bytes,
}: {
  readonly account: SolanaAccountPhrase;
  readonly bytes: Uint8Array;
}): Promise<SignedSolanaBytes> {
  const key = await solanaSigningKey(account);
  // The bytes are signed as given, and the signature stays raw rather than Base58.
  return { signature: ed25519.sign(bytes, key), signer: addressOfKey(key) };
}
