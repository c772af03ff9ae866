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
  const steps = wire.message.instructions.map(({ accountIndexes, data, programIndex }) =>
    solanaEffectsOf(keyAt(programIndex), Array.from(accountIndexes, keyAt), data),
  );
  const effects = steps.flat();
  for (const [place, step] of steps.entries()) {
    checkEffects(step, { wallet, all: effects, place: `instruction ${place}` });
  }
  return { wire, accountKeys, slot, effects };
}

interface CheckScope {
  readonly wallet: string;
  /** Of the whole transaction. */
  readonly all: readonly SolanaEffect[];
  readonly place: string;
}

/**
 * Throws a refusal that tells where the first bad one is. Whoever makes a collectible hands its token over to a program: of a
 * token that is new there is nothing to lose.
 */
export function checkEffects(effects: readonly SolanaEffect[], { all, place, wallet }: CheckScope): void {
  const isOfNewToken = (effect: SolanaEffect) =>
    effect.kind === 'setAuthority' &&
    // Until it is a token, and once that is closed, there can be an account of the wallet's.
    all
      .slice(0, all.indexOf(effect))
      .some((other) => other.kind === 'newToken' && other.mint === effect.account) &&
    !all.some((other) => other.kind === 'close' && other.account === effect.account);
  for (const effect of effects) {
    const reason = solanaRefusalOf(effect, wallet);
    if (reason && !isOfNewToken(effect)) {
      throw new SolanaDappRefusal(reason, place);
    }
  }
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
