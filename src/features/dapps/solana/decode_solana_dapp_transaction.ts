import type { SolanaLookupTables } from '#/core/wallet/solana/wire/solana_message';
import { SolanaWireFormatException } from '#/core/wallet/solana/wire/solana_wire_reader';
import {
  parseSolanaWireTransaction,
  type SolanaWireTransaction,
} from '#/core/wallet/solana/wire/solana_wire_transaction';
import type { SolanaEffect } from './effects/solana_effect';
import { solanaEffectsOf } from './effects/solana_effects_of';
import { SolanaDappRefusal } from './solana_dapp_refusal';
import { solanaRefusalOf } from './solana_refusal_of';

export interface SolanaDappTransaction {
  readonly wire: SolanaWireTransaction;
  /** All accounts, those from lookup tables included. */
  readonly accountKeys: readonly string[];
  /** Where the wallet signs. The first one pays the fee. */
  readonly slot: number;
  /** Of its own instructions, without what the programs call in turn. */
  readonly effects: readonly SolanaEffect[];
}

/** A page's bytes, when they are a transaction that this wallet signs. Throws a `SolanaDappRefusal`. */
export function parseSolanaDappTransaction(bytes: ArrayLike<number>, wallet: string): SolanaWireTransaction {
  const wire = readable(() => parseSolanaWireTransaction(bytes));
  slotOf(wire, wallet);
  return wire;
}

/** Throws a `SolanaDappRefusal` for what the wallet never signs. */
export function decodeSolanaDappTransaction(
  wire: SolanaWireTransaction,
  tables: SolanaLookupTables,
  wallet: string,
): SolanaDappTransaction {
  const slot = slotOf(wire, wallet);
  const accountKeys = readable(() => wire.message.accountKeys(tables));
  const keyAt = (index: number) => accountKeys[index] ?? '';
  const effects = wire.message.instructions.flatMap(({ accountIndexes, data, programIndex }, place) =>
    allowedEffects(
      solanaEffectsOf(keyAt(programIndex), Array.from(accountIndexes, keyAt), data),
      wallet,
      `instruction ${place}`,
    ),
  );
  return { wire, accountKeys, slot, effects };
}

/** The effects as they are, or a refusal that tells where the first bad one is. */
export function allowedEffects(
  effects: readonly SolanaEffect[],
  wallet: string,
  place: string,
): readonly SolanaEffect[] {
  for (const effect of effects) {
    const reason = solanaRefusalOf(effect, wallet);
    if (reason) {
      throw new SolanaDappRefusal(reason, place);
    }
  }
  return effects;
}

function slotOf(wire: SolanaWireTransaction, wallet: string): number {
  const slot = wire.slotOf(wallet);
  if (slot === null) {
    throw new SolanaDappRefusal('notSigner');
  }
  return slot;
}

function readable<T>(read: () => T): T {
  try {
    return read();
  } catch (error) {
    throw error instanceof SolanaWireFormatException
      ? new SolanaDappRefusal('malformed', error.message)
      : error;
  }
}
