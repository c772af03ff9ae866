import { CoinType } from '#/core/coins/coin_type';
import { isAssociatedTokenAccount } from '#/core/wallet/solana/is_associated_token_account';
import type { SolanaDappTransaction } from '../decode_solana_dapp_transaction';
import type { SolanaEffect } from '../effects/solana_effect';
import { accountsOpenedIn } from './accounts_opened_in';
import { isFixedAccount } from './is_fixed_account';
import { takesSolFrom } from './takes_sol_from';
import { isWrappedSol, type TokenBalance, tokensAt, wrappedSolMints } from './token_balance';
import { usesUnknownProgram } from './uses_unknown_program';

interface OwnershipScope {
  readonly before: readonly TokenBalance[];
  readonly after: readonly TokenBalance[];
  /** Also those of the calls that programs make. */
  readonly allEffects: readonly SolanaEffect[];
  readonly wallet: string;
}

/**
 * Which accounts are the wallet's when an instruction pays into them, whatever strangers do until then. `place` is that of
 * the instruction's effect.
 */
export class OwnAccounts {
  readonly #transaction: SolanaDappTransaction;
  readonly #scope: OwnershipScope;
  readonly #opened: ReadonlyMap<string, string>;

  constructor(transaction: SolanaDappTransaction, scope: OwnershipScope) {
    this.#transaction = transaction;
    this.#scope = scope;
    this.#opened = accountsOpenedIn(transaction, scope.wallet);
  }

  has(address: string, place: number): boolean {
    return (
      address === this.#scope.wallet ||
      ((this.isClosed(address) || this.#ownAfter(address) !== null) && this.#isLasting(address, place))
    );
  }

  /** Whether SOL in it stays the wallet's, and not only as the account's deposit. */
  holdsSol(address: string, place: number): boolean {
    const own = this.#ownAfter(address);
    const isKept = this.isClosed(address) || (own !== null && isWrappedSol(own));
    return address === this.#scope.wallet || (isKept && this.#isLasting(address, place));
  }

  /**
   * Whether SOL that opens it stays the wallet's, also as the account's deposit, which the sheet has a row for. Somebody can have
   * emptied it before the wallet got it, and balances don't tell: as much can come from elsewhere, in the trial only.
   */
  holdsDeposit(address: string, place: number): boolean {
    const own = this.#ownAfter(address);
    const isDeposit = own !== null && !isWrappedSol(own) && !this.isInOtherHands(address);
    const isEmptied = this.#scope.allEffects.some((effect) => takesSolFrom(address, effect));
    return (isDeposit && !isEmptied) || this.has(address, place);
  }

  /** Whether a program that nobody knows may open it for whom it likes. */
  isInOtherHands(address: string): boolean {
    return (
      !this.#opened.has(address) &&
      usesUnknownProgram(this.#transaction, address) &&
      this.#associatedMintOf(address) === null
    );
  }

  /** What is in it comes back to the wallet, unless somebody else has had the account, or what was in it. */
  isClosed(address: string): boolean {
    const { allEffects, wallet } = this.#scope;
    const ends = allEffects.filter(
      (effect) =>
        ((effect.kind === 'close' || effect.kind === 'setAuthority') && effect.account === address) ||
        (effect.kind === 'transfer' && effect.authority === address),
    );
    const isReturn = (effect: SolanaEffect) =>
      effect.kind === 'close' && effect.authority === wallet && effect.destination === wallet;
    return ends.length > 0 && ends.every(isReturn);
  }

  /**
   * What an account's tokens are when the instruction at `place` moves them. Nodes don't tell it of those that are there
   * only for the time of the transaction, and once closed an account can be opened anew for other tokens.
   */
  tokenIn(address: string, place: number, named?: string): TokenBalance | null {
    const { after, allEffects, before, wallet } = this.#scope;
    const { effects } = this.#transaction;
    const called = allEffects.slice(effects.length);
    const wasClosed = closes(effects.slice(0, place), address);
    const opened = wasClosed ? undefined : this.#opened.get(address);
    const known =
      (wasClosed || closes(called, address) ? undefined : this.#balanceIn(before, address)) ??
      (closes([...effects.slice(place), ...called], address) ? undefined : this.#balanceIn(after, address));
    if (known && (opened ? opened === known.mint : named === known.mint || isFixedAccount(address, known))) {
      return known;
    }
    const mint = opened ?? this.#associatedMintOf(address);
    if (mint === null) {
      return null;
    }
    const alike = [...before, ...after].find((balance) => balance.mint === mint);
    const decimals = isWrappedSol({ mint }) ? CoinType.solana.decimals : (alike?.decimals ?? null);
    return { accountIndex: null, owner: wallet, amount: null, mint, decimals };
  }

  /** Others can open an account anew once it is closed, also by another transaction that the wallet has signed. */
  #isLasting(address: string, place: number): boolean {
    const earlier = this.#transaction.effects.slice(0, place);
    return this.#opened.has(address) ? !closes(earlier, address) : this.#associatedMintOf(address) !== null;
  }

  #associatedMintOf(address: string): string | null {
    const { after, before, wallet } = this.#scope;
    const states = [after, before].flatMap((balances) => this.#balanceIn(balances, address) ?? []);
    // Owners of older accounts can hand over even this one.
    if (states.some(({ owner }) => owner !== wallet)) {
      return null;
    }
    const known = states[0]?.mint;
    const seen = [...before, ...after].flatMap(({ mint }) => mint ?? []);
    const mints = known ? [known] : new Set([...wrappedSolMints, ...seen]);
    return [...mints].find((mint) => isAssociatedTokenAccount(address, mint, wallet)) ?? null;
  }

  #ownAfter(address: string): TokenBalance | null {
    const balance = this.#balanceIn(this.#scope.after, address);
    return balance?.owner === this.#scope.wallet ? balance : null;
  }

  #balanceIn(balances: readonly TokenBalance[], address: string): TokenBalance | undefined {
    return tokensAt(address, balances, this.#transaction.accountKeys);
  }
}

function closes(effects: readonly SolanaEffect[], address: string): boolean {
  return effects.some((effect) => effect.kind === 'close' && effect.account === address);
}
