import { nodeHost } from '../../nodes/node_host';
import { jsonMember } from '../../utils/json_member';
import { AppLogger } from '../../utils/logger';
import type { SolanaActivity } from './history/solana_activity';
import {
  answerValue,
  answerValues,
  chunksOf,
  integerOrNull,
  parsed,
  withoutData,
} from './rpc/solana_answers';
import type { SolanaRpc } from './rpc/solana_rpc';
import type { SolanaPayments } from './sends/solana_payments';
import type { SolanaAccess } from './solana_access';
import { SolanaAccountState } from './solana_account_state';
import type { SolanaStakes } from './stakes/solana_stakes';
import { SolanaTokenAccounts } from './tokens/solana_token_accounts';

interface SolanaPassParts {
  readonly access: SolanaAccess;
  readonly activity: SolanaActivity;
  readonly payments: SolanaPayments;
  readonly stakes: SolanaStakes;
}

export interface SolanaPassResult {
  readonly hasChanged: boolean;
}

/** Reads what the chain has of the wallet, in one request where that is possible. */
export class SolanaPass {
  readonly #parts: SolanaPassParts;
  readonly #tokenAccounts: SolanaTokenAccounts;
  #isSearchDue = true;
  #isAccountActivated: boolean | null = null;
  /** Something has changed that no pass has told of: one that is overtaken tells nothing. */
  #hasNews = false;
  /** The tokens that the last pass knew of. */
  #mints: ReadonlySet<string> = new Set();

  constructor(parts: SolanaPassParts) {
    this.#parts = parts;
    this.#tokenAccounts = new SolanaTokenAccounts(parts.access);
  }

  /** Null until a pass has looked. */
  get isAccountActivated(): boolean | null {
    return this.#isAccountActivated;
  }

  /** The wallet was made a moment ago. */
  noteNewAccount(): void {
    this.#isAccountActivated = false;
  }

  /** The next pass looks for tokens in unusual places too. */
  searchTokens(): void {
    this.#isSearchDue = true;
  }

  /** Whether the user has added a token that no pass has looked for, and nobody asked before. */
  hasNewTokens(): boolean {
    const mints = this.#parts.access.tokens();
    const isNew = [...mints.keys()].some((mint) => !this.#mints.has(mint));
    this.#mints = new Set([...this.#mints, ...mints.keys()]);
    return isNew;
  }

  /** The accounts in which the wallet's money lies. */
  async accounts(): Promise<readonly string[]> {
    const { access } = this.#parts;
    return [
      access.state().address,
      ...(await this.#tokenAccounts.addresses(new Set(access.tokens().keys()))),
    ];
  }

  /** Gives null when the wallet has moved on, and what was read counts no more. */
  async run(isCurrent: () => boolean): Promise<SolanaPassResult | null> {
    const isSearchDue = this.#isSearchDue;
    let result: SolanaPassResult | null = null;
    try {
      result = await this.#run(isCurrent);
      return result;
    } finally {
      // Without a result, what the search found may be lost.
      this.#isSearchDue ||= isSearchDue && result === null;
    }
  }

  async #run(isCurrent: () => boolean): Promise<SolanaPassResult | null> {
    const { access, activity, payments, stakes } = this.#parts;
    const rpc = await access.rpc();
    if (!isCurrent()) {
      return null;
    }
    const mints = new Set(access.tokens().keys());
    const tokenAddresses = await this.#tokenAccounts.addresses(mints);
    if (!isCurrent()) {
      return null;
    }
    const [answers, found] = await Promise.all([
      readAccounts(rpc, access.state().address, tokenAddresses),
      this.#search(rpc, mints),
    ]);
    if (!isCurrent()) {
      return null;
    }
    const state = access.state();
    const { lamports: before } = state;
    const haveTokensChanged = this.#tokenAccounts.apply(mints, tokenAddresses, answers.tokens, found);
    const hasAccountChanged = this.#applyAccount(answers.account);
    const hasBalanceChanged = haveTokensChanged || state.lamports !== before;
    if (before !== null && hasBalanceChanged) {
      activity.noteBalanceChange();
      stakes.expire();
    }
    this.#mints = mints;
    state.slot = answers.slot;
    const haveSendsChanged = await payments.follow();
    if (haveSendsChanged) {
      activity.expire();
    }
    if (haveTokensChanged || hasAccountChanged || haveSendsChanged) {
      this.#hasNews = true;
      await access.save();
    }
    if (!isCurrent()) {
      return null;
    }
    await stakes.refreshIfStale();
    if (!isCurrent()) {
      return null;
    }
    const hasChanged = this.#hasNews;
    this.#hasNews = false;
    AppLogger.i(
      `Solana sync: lamports=${state.lamports} tokenAccounts=${state.tokenAccounts.size} node=${nodeHost(rpc.url)} changed=${hasChanged}`,
    );
    return { hasChanged };
  }

  #applyAccount(account: SolanaAccountState | null): boolean {
    const state = this.#parts.access.state();
    this.#isAccountActivated = account !== null;
    const lamports = account?.lamports ?? 0n;
    const accountPlain = account?.isPlainWallet ?? null;
    if (lamports === state.lamports && accountPlain === state.accountPlain) {
      return false;
    }
    state.lamports = lamports;
    state.accountPlain = accountPlain;
    return true;
  }

  async #search(rpc: SolanaRpc, mints: ReadonlySet<string>) {
    if (!this.#isSearchDue || mints.size === 0) {
      return [];
    }
    this.#isSearchDue = false;
    return (await this.#tokenAccounts.search(rpc)) ?? [];
  }
}

interface AccountsRead {
  readonly account: SolanaAccountState | null;
  /** Where the chain was. */
  readonly slot: number | null;
  readonly tokens: readonly unknown[];
}

async function readAccounts(
  rpc: SolanaRpc,
  address: string,
  tokenAddresses: readonly string[],
): Promise<AccountsRead> {
  const [account, ...tokens] = await rpc.batch([
    ['getAccountInfo', [address, withoutData]],
    ...chunksOf(tokenAddresses).map((chunk) => ['getMultipleAccounts', [chunk, parsed]] as const),
  ]);
  const slot = integerOrNull(jsonMember(account, 'context', 'slot'));
  return {
    account: SolanaAccountState.fromValue(answerValue(account)),
    slot: slot === null ? null : Number(slot),
    tokens: answerValues(tokens),
  };
}
