import type { BackgroundJobs } from '#/platform/jobs/background_jobs';
import { withTimeLimit } from '#/toolkit/timers';
import type { Bip39Phrase } from '../../bip39/bip32_private_key';
import { AppLogger } from '../../utils/logger';
import { richestPath } from '../accounts/richest_path';
import { solanaAddressesOfJob } from './keys/solana_keys_job';
import { SolanaPath } from './keys/solana_path';
import { answerValue, answerValues, confirmed, integerOf, withoutData } from './rpc/solana_answers';
import { requireMainnet } from './rpc/solana_node';
import { type SolanaRpc, SolanaRpcException } from './rpc/solana_rpc';
import { SolanaAccountState } from './solana_account_state';
import type { SolanaDerivedAddresses } from './solana_derived_addresses';
import { stakeProgram } from './solana_programs';

const limitMs = 30_000;
const stakesLookedAt = 5;

interface PathSearch {
  readonly addresses: SolanaDerivedAddresses;
  readonly jobs: BackgroundJobs;
  /** To the node that the wallet is at. */
  readonly connect: () => SolanaRpc;
  /** Gives whether there is another one. */
  readonly leaveNode: () => Promise<boolean>;
}

/** What one node tells. */
interface PathFinding {
  readonly path: SolanaPath;
  /** There is money, or a history to go by. */
  readonly isSure: boolean;
}

/**
 * Looks where the money of a phrase lies. Null when neither the node nor the next one answers. Many nodes keep no history: an
 * empty account gets the standard path from them when nobody knows better.
 */
export async function findSolanaPath(
  { addresses, connect, jobs, leaveNode }: PathSearch,
  phrase: Bip39Phrase,
): Promise<SolanaPath | null> {
  const accounts = await jobs.run(solanaAddressesOfJob, phrase);
  const find = () => findAt(connect(), accounts, addresses);
  const first = await find();
  const next = !first?.isSure && (await leaveNode()) ? await find() : null;
  return (next ?? first)?.path ?? null;
}

/** Null without an answer. */
async function findAt(
  rpc: SolanaRpc,
  accounts: readonly string[],
  addresses: SolanaDerivedAddresses,
): Promise<PathFinding | null> {
  try {
    const { finds, knowsHistory } = await withTimeLimit(look(rpc, accounts, addresses), limitMs, () => {
      throw new Error('no answer in time');
    });
    const path = richestPath(SolanaPath.members, finds);
    const results = [...finds].map(
      ([name, { balance, transactionCount }]) =>
        `${name} lamports=${balance} history=${transactionCount > 0}`,
    );
    AppLogger.i(`Solana restore: ${results.join(', ')} → ${path}`);
    return { path, isSure: knowsHistory || [...finds.values()].some(({ balance }) => balance > 0n) };
  } catch (error) {
    AppLogger.w(`Solana restore: path probe failed (no signal): ${error}`);
    return null;
  } finally {
    rpc.close();
  }
}

interface PathFind {
  /** What is staked counts. */
  readonly balance: bigint;
  /** 0 or 1: whether anything ever happened there. */
  readonly transactionCount: number;
}

async function look(
  rpc: SolanaRpc,
  accounts: readonly string[],
  addresses: SolanaDerivedAddresses,
): Promise<{ readonly finds: ReadonlyMap<SolanaPath, PathFind>; readonly knowsHistory: boolean }> {
  requireMainnet(rpc, await rpc.request('getGenesisHash'));
  const questions = await Promise.all(
    accounts.map(async (account) => [
      ['getBalance', [account, confirmed]] as const,
      ['getMultipleAccounts', [await addresses.stakeSeeds(account, stakesLookedAt), withoutData]] as const,
    ]),
  );
  const answers = await rpc.batch(questions.flat());
  const histories = await historiesOf(rpc, accounts);
  const finds = new Map(
    SolanaPath.members.map((path, place) => {
      const [balance, stakes] = answers.slice(place * 2);
      const signatures = histories?.[place];
      const staked = answerValues([stakes])
        .map(SolanaAccountState.fromValue)
        .reduce((sum, stake) => sum + (stake?.owner === stakeProgram ? stake.lamports : 0n), 0n);
      const hasHistory = Array.isArray(signatures) && signatures.length > 0;
      return [
        path,
        { balance: integerOf(answerValue(balance)) + staked, transactionCount: Number(hasHistory) },
      ];
    }),
  );
  return { finds, knowsHistory: histories !== null };
}

/** Null: the node answers, but not this. */
async function historiesOf(rpc: SolanaRpc, accounts: readonly string[]): Promise<readonly unknown[] | null> {
  try {
    return await rpc.batch(
      accounts.map((account) => ['getSignaturesForAddress', [account, { limit: 1, ...confirmed }]] as const),
    );
  } catch (error) {
    if (error instanceof SolanaRpcException && !error.isSilence) {
      return null;
    }
    throw error;
  }
}
