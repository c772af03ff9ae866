import { base64 } from '@scure/base';
import { TransactionException } from '../../../error/transaction_errors';
import { jsonMember } from '../../../utils/json_member';
import { isJsonObject } from '../../../utils/json_object';
import { answerValue, answerValues, chunksOf, confirmed, parsed } from '../rpc/solana_answers';
import { naming } from '../rpc/solana_node_errors';
import type { SolanaRpc } from '../rpc/solana_rpc';
import type { SolanaAccess } from '../solana_access';
import { bytesIn } from '../solana_account_state';
import { lookupTableProgram } from '../solana_programs';
import { parseSolanaLookupTable } from '../wire/parse_solana_lookup_table';
import type { SolanaLookupTables } from '../wire/solana_message';
import { SolanaWireFormatException } from '../wire/solana_wire_reader';
import { blockhashCall, blockhashLives } from './blockhash_lives';
import { dappTransactionOf } from './dapp_transaction_of';
import { readSolanaDappSimulation, type SolanaDappSimulation } from './solana_dapp_simulation';

const troubles = {
  unreachable: 'The Solana node did not answer: ',
  refused: 'The Solana node refused: ',
  wrongNetwork: '',
  malformed: 'The Solana node answered oddly: ',
};

export interface SolanaDappTrial {
  readonly blockhashValid: boolean;
  readonly simulation: SolanaDappSimulation;
}

/** What the wallet finds out about a web page's transaction before people decide on it. */
export class SolanaDappReads {
  readonly #access: SolanaAccess;

  constructor(access: SolanaAccess) {
    this.#access = access;
  }

  /** `accountKeys` are all accounts of the message. */
  async simulate(accountKeys: readonly string[], bytes: Uint8Array): Promise<SolanaDappTrial> {
    const { address, tokenAccounts } = this.#access.state();
    const watched = [...new Set([address, ...accountKeys.filter((key) => tokenAccounts.has(key))])];
    const { recentBlockhash } = dappTransactionOf(bytes).message;
    const options = {
      encoding: 'base64',
      sigVerify: false,
      replaceRecentBlockhash: true,
      ...confirmed,
      innerInstructions: true,
      accounts: { addresses: watched, encoding: 'jsonParsed' },
    };
    return this.#read(async (rpc) => {
      const [trial, validity] = await rpc.batch([
        ['simulateTransaction', [base64.encode(bytes), options]],
        blockhashCall(recentBlockhash),
      ]);
      const simulation = readSolanaDappSimulation(answerValue(trial), watched);
      const others = await accountsOf(rpc, untendedAccounts(simulation, accountKeys, address));
      return {
        simulation: { ...simulation, accounts: new Map([...others, ...simulation.accounts]) },
        blockhashValid: await blockhashLives(rpc, recentBlockhash, validity),
      };
    });
  }

  /** Whether the network still takes transactions with it. */
  isBlockhashValid(blockhash: string): Promise<boolean> {
    return this.#read(async (rpc) =>
      blockhashLives(rpc, blockhash, await rpc.request(...blockhashCall(blockhash))),
    );
  }

  async readLookupTables(tables: readonly string[]): Promise<SolanaLookupTables> {
    if (tables.length === 0) {
      return new Map();
    }
    return this.#read(async (rpc) => {
      const found = new Map<string, readonly string[]>();
      for (const chunk of chunksOf(tables)) {
        const options = { encoding: 'base64', ...confirmed };
        const values = answerValues([await rpc.request('getMultipleAccounts', [chunk, options])]);
        chunk.forEach((table, place) => {
          found.set(table, lookupTableIn(values[place]));
        });
      }
      return found;
    });
  }

  async #read<T>(work: (rpc: SolanaRpc) => Promise<T>): Promise<T> {
    try {
      return await naming(troubles, async () => work(await this.#access.rpc()));
    } catch (error) {
      throw error instanceof SolanaWireFormatException
        ? new TransactionException(`The Solana node sent ${error.message}`)
        : error;
    }
  }
}

/**
 * Token accounts of the wallet that it doesn't look after, or not yet. Anyone can open one in its name and keep the right
 * to close it, and then to open it anew for himself, before the transaction arrives.
 */
function untendedAccounts(
  { accounts, preTokenBalances }: SolanaDappSimulation,
  accountKeys: readonly string[],
  wallet: string,
): readonly string[] {
  return preTokenBalances
    .filter((balance) => jsonMember(balance, 'owner') === wallet)
    .flatMap((balance) => accountKeys[Number(jsonMember(balance, 'accountIndex'))] ?? [])
    .filter((address) => !accounts.has(address));
}

/** As they are now, without those that don't exist. */
async function accountsOf(
  rpc: SolanaRpc,
  addresses: readonly string[],
): Promise<ReadonlyMap<string, unknown>> {
  const found = new Map<string, unknown>();
  for (const chunk of chunksOf(addresses)) {
    const values = answerValues([await rpc.request('getMultipleAccounts', [chunk, parsed])]);
    chunk.forEach((address, place) => {
      if (values[place]) {
        found.set(address, values[place]);
      }
    });
  }
  return found;
}

function lookupTableIn(value: unknown): readonly string[] {
  const { data, owner } = isJsonObject(value) ? value : {};
  if (owner !== lookupTableProgram || !Array.isArray(data) || data[1] !== 'base64') {
    throw new TransactionException('The Solana transaction uses a lookup table that does not exist');
  }
  return parseSolanaLookupTable(bytesIn(data));
}
