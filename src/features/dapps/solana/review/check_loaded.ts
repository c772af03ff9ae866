/*
 * Compares the accounts that a simulation loaded from lookup tables with those in the decoded
 * transaction, and refuses to go on when they differ.
 */
import type { SolanaDappSimulation } from '#/core/wallet/solana/dapp/solana_dapp_simulation';
import { equals } from '#/toolkit/equality';
import type { SolanaDappTransaction } from '../decode_solana_dapp_transaction';
import { SolanaDappRefusal } from '../solana_dapp_refusal';

/** Lookup tables can change. The node must have tried the accounts that were read here. */
export function checkLoaded(
  { accountKeys, wire }: SolanaDappTransaction,
  { loadedReadonly, loadedWritable }: SolanaDappSimulation,
): void {
  const { lookups, staticKeys } = wire.message;
  const writable = lookups.reduce((sum, { writableIndexes }) => sum + writableIndexes.length, 0);
  // Keys stand in the order static, writable, readonly: with 3 static and 2 writable ones, the
  // readonly ones start at 5.
  const middle = staticKeys.length + writable;
  // A list that the simulation doesn't give is not compared.
  if (
    (loadedWritable && !equals(loadedWritable, accountKeys.slice(staticKeys.length, middle))) ||
    (loadedReadonly && !equals(loadedReadonly, accountKeys.slice(middle)))
  ) {
    throw new SolanaDappRefusal('lookupChanged');
  }
}
