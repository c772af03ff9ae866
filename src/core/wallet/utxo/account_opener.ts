import type { DeviceClock } from '#/platform/clock/device_clock';
import type { BackgroundJobs } from '#/platform/jobs/background_jobs';
import { doubleHash } from '../../crypto/double_hash';
import { WalletException } from '../../error/exceptions';
import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import type { AccountPhrase } from './account_keys';
import { accountTag } from './account_tag';
import { extendGaps } from './extend_gaps';
import { fetchTransactions } from './fetch_transactions';
import { scanHistories } from './scan_histories';
import { ScriptSource } from './script_source';
import { UtxoAccount } from './utxo_account';
import type { UtxoChain } from './utxo_chain';
import type { UtxoServer } from './utxo_server';
import { UtxoState } from './utxo_state';
import type { UtxoStateStore } from './utxo_state_store';

interface AccountOpenerParts<Path extends string> {
  readonly chain: UtxoChain<Path>;
  readonly clock: DeviceClock;
  readonly jobs: BackgroundJobs;
  readonly openStore: () => Promise<UtxoStateStore>;
}

/** What a server has of the addresses of one path. */
export interface AccountProbe {
  readonly accountKey: string;
  /** The wallet's first pass goes on from there. */
  readonly state: UtxoState;
  readonly balance: bigint;
}

/** For an account whose file is not there yet. */
export interface AccountOrigin {
  /** The phrase was made just now. */
  readonly isNew?: boolean;
  /** What a restore has found on its way. */
  readonly probe?: AccountProbe | null;
}

/** Turns a phrase into an account, with what was stored of it. */
export class AccountOpener<Path extends string> {
  readonly #parts: AccountOpenerParts<Path>;

  constructor(parts: AccountOpenerParts<Path>) {
    this.#parts = parts;
  }

  async open(phrase: AccountPhrase<Path>, { isNew, probe }: AccountOrigin = {}): Promise<UtxoAccount> {
    const { chain, clock, openStore } = this.#parts;
    const accountKey = probe?.accountKey ?? (await this.#accountKeyOf(phrase));
    const tag = accountTag(accountKey);
    const store = await openStore();
    try {
      const stored = probe?.state ?? (await store.read());
      const state = stored?.account === tag ? stored : new UtxoState(tag);
      this.#dropDamagedSends(state);
      const scripts = this.#scriptsOf(accountKey, phrase.path);
      await extendGaps(state, scripts);
      for (const { scriptHash } of isNew ? state.allScripts : []) {
        state.statuses.set(scriptHash, null); // Nobody can have paid it yet.
      }
      const inputSize = chain.inputSizes[phrase.path];
      return new UtxoAccount({ network: chain, clock, inputSize, scripts, store }, state);
    } catch (error) {
      await store.close();
      throw error;
    }
  }

  async probe(server: UtxoServer, phrase: AccountPhrase<Path>): Promise<AccountProbe> {
    await server.verifyChain();
    const accountKey = await this.#accountKeyOf(phrase);
    const state = new UtxoState(accountTag(accountKey));
    const scripts = this.#scriptsOf(accountKey, phrase.path);
    state.tipHeight = await server.tipHeight();
    await extendGaps(state, scripts);
    await scanHistories({ network: this.#parts.chain, server, state, scripts });
    await fetchTransactions(server, state, Math.trunc(this.#parts.clock.now() / 1000));
    const balances = await server.balances([...state.histories.keys()]);
    return { accountKey, state, balance: [...balances.values()].reduce((sum, value) => sum + value, 0n) };
  }

  /** Older signatures don't cover what a coin is worth: what a damaged one leaves out would go to the miners. */
  #dropDamagedSends({ pendingSends }: UtxoState): void {
    const { coin, withoutWitness } = this.#parts.chain;
    for (const { raw, txId } of pendingSends.values()) {
      try {
        if (doubleHash(withoutWitness(raw)) === txId) {
          continue;
        }
      } catch {
        // Not even a transaction.
      }
      AppLogger.e(`${coin.displayName} pending send ${txId} is damaged`);
      pendingSends.delete(txId);
    }
  }

  async #accountKeyOf(phrase: AccountPhrase<Path>): Promise<string> {
    const { accountKeyJob, coin } = this.#parts.chain;
    try {
      return await this.#parts.jobs.run(accountKeyJob, phrase);
    } catch (error) {
      // Its text may quote the phrase.
      throw new WalletException(`Could not open the ${coin.displayName} wallet: ${errorType(error)}`);
    }
  }

  #scriptsOf(accountKey: string, path: Path): ScriptSource {
    const { chain, jobs } = this.#parts;
    return new ScriptSource((row, start, count) =>
      jobs.run(chain.scriptsJob, { accountKey, path, chain: row, start, count }),
    );
  }
}
