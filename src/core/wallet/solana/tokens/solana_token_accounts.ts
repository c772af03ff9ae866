import { firstAnswer } from '../rpc/first_answer';
import { answerValue, parsed } from '../rpc/solana_answers';
import type { SolanaRpc } from '../rpc/solana_rpc';
import type { SolanaAccess } from '../solana_access';
import { tokenPrograms } from '../solana_programs';
import { isSameTokenAccount, type SolanaTokenAccount } from '../state/solana_token_account';
import { readKeyedTokenAccount, readTokenAccount } from './read_token_account';

/** Keeps an eye on where the wallet's tokens lie. */
export class SolanaTokenAccounts {
  readonly #access: SolanaAccess;

  constructor(access: SolanaAccess) {
    this.#access = access;
  }

  /** Where tokens of the catalogue usually lie, and where some were found. */
  async addresses(mints: ReadonlySet<string>): Promise<readonly string[]> {
    const { addresses } = this.#access;
    const { address, tokenAccounts } = this.#access.state();
    const usual = await Promise.all([...mints].map((mint) => addresses.associatedOfBoth(mint, address)));
    const known = [...tokenAccounts.values()].filter(({ mint }) => mints.has(mint));
    return [...new Set([...usual.flat(), ...known.map((account) => account.address)])];
  }

  /** Takes in what a pass read at `addresses`, and what a search found. Gives whether anything changed. */
  apply(
    mints: ReadonlySet<string>,
    addresses: readonly string[],
    values: readonly unknown[],
    found: readonly SolanaTokenAccount[],
  ): boolean {
    const state = this.#access.state();
    const read = addresses.flatMap((address, place) => readTokenAccount(address, values[place]) ?? []);
    const accounts = new Map<string, SolanaTokenAccount>();
    for (const account of [...read, ...found]) {
      const isOurs = account.owner === state.address && mints.has(account.mint);
      if (isOurs && !accounts.has(account.address)) {
        accounts.set(account.address, account);
      }
    }
    const before = state.tokenAccounts;
    const isSame =
      accounts.size === before.size &&
      [...accounts.values()].every((account) => isSameTokenAccount(account, before.get(account.address)));
    if (!isSame) {
      state.tokenAccounts = accounts;
    }
    return !isSame;
  }

  /** Looks for all token accounts of the wallet: some lie elsewhere than usual. Null when nobody answers. */
  search(rpc: SolanaRpc): Promise<readonly SolanaTokenAccount[] | null> {
    const { address } = this.#access.state();
    return firstAnswer(this.#access, rpc, 'Solana token account search', (source) =>
      searchAt(source, address),
    );
  }
}

async function searchAt(rpc: SolanaRpc, owner: string): Promise<readonly SolanaTokenAccount[]> {
  const answers = await Promise.all(
    tokenPrograms.map((programId) => rpc.request('getTokenAccountsByOwner', [owner, { programId }, parsed])),
  );
  const entries = answers.flatMap((answer) => answerValue(answer) ?? []);
  return entries.flatMap((entry) => readKeyedTokenAccount(entry) ?? []);
}
