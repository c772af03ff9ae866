import type { SolanaDappSimulation } from '#/core/wallet/solana/dapp/solana_dapp_simulation';
import type { SolanaDappTransaction } from '../decode_solana_dapp_transaction';
import { SolanaDappRefusal } from '../solana_dapp_refusal';

/** Lookup tables can change. The node must have tried the accounts that were read here. */
export function checkLoaded(
  { accountKeys, wire }: SolanaDappTransaction,
  { loadedReadonly, loadedWritable }: SolanaDappSimulation,
): void {
  const { lookups, staticKeys } = wire.message;
  const writable = lookups.reduce((sum, { writableIndexes }) => sum + writableIndexes.length, 0);
  const middle = staticKeys.length + writable;
  if (
    !isSame(loadedWritable, accountKeys.slice(staticKeys.length, middle)) ||
    !isSame(loadedReadonly, accountKeys.slice(middle))
  ) {
    throw new SolanaDappRefusal('lookupChanged');
  }
}

function isSame(loaded: readonly string[] | null, read: readonly string[]): boolean {
  return (
    !loaded || (loaded.length === read.length && loaded.every((address, place) => address === read[place]))
  );
}
