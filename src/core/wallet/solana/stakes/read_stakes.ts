import { AppLogger } from '../../../utils/logger';
import { firstAnswer } from '../rpc/first_answer';
import { answerValues, chunksOf, confirmed, listOf, parsed } from '../rpc/solana_answers';
import type { SolanaRpc } from '../rpc/solana_rpc';
import { stakeAccountSize } from '../sends/solana_stake_instructions';
import type { SolanaAccess } from '../solana_access';
import { stakeProgram } from '../solana_programs';
import type { SolanaEpochRead } from '../state/solana_epoch_read';
import type { SolanaStakeAccount } from '../state/solana_stake_account';
import { foundStakeAccountIn, stakeAccountIn } from './stake_account_in';
import { epochReadIn, slotPaceIn } from './stake_epoch';
import { minimumStakeCall, type StakeNetwork } from './stake_network';

/** Where the one who can withdraw stands in a stake account's data. */
const withdrawerOffset = 44;

interface StakesRead {
  readonly accounts: ReadonlyMap<string, SolanaStakeAccount>;
  readonly epoch: SolanaEpochRead;
}

/**
 * Asks for the stakes that the wallet can take back. Those that it opened itself lie at addresses it knows. Others have
 * to be searched for, which many nodes refuse.
 */
export async function readStakes(
  access: SolanaAccess,
  rpc: SolanaRpc,
  { network, now }: { readonly network: StakeNetwork; readonly now: () => number },
): Promise<StakesRead> {
  const { address: wallet, stakeAccounts, stakeEpoch } = access.state();
  const searching = firstAnswer(access, rpc, 'Solana stake search', (source) => searchStakes(source, wallet));
  const askingPace = readPace(rpc);
  const seeds = await access.addresses.stakeSeeds(wallet);
  const addresses = [...new Set([...seeds, ...stakeAccounts.keys()])];
  const minimumCalls = network.minimum === null ? [minimumStakeCall] : [];
  const at = now();
  const [epochInfo, ...answers] = await rpc.batch([
    ['getEpochInfo', [confirmed]],
    ...minimumCalls,
    ...chunksOf(addresses).map((chunk) => ['getMultipleAccounts', [chunk, parsed]] as const),
  ]);
  if (minimumCalls.length > 0) {
    network.readMinimum(answers[0]);
  }
  const values = answerValues(answers.slice(minimumCalls.length));
  const [found, pace] = await Promise.all([searching, askingPace]);
  const epoch = epochReadIn(epochInfo, at, pace ?? stakeEpoch?.pace ?? null);
  const read = addresses.map((address, place) => stakeAccountIn(address, values[place]));
  const others = (found ?? []).filter((account) => !addresses.includes(account.address));
  const accounts = new Map<string, SolanaStakeAccount>();
  for (const account of [...read, ...others]) {
    if (account?.withdrawer === wallet) {
      accounts.set(account.address, account);
    }
  }
  AppLogger.i(
    `Solana stakes: ${accounts.size} account(s), epoch ${epoch.epoch}, search=${found?.length ?? 'refused'}`,
  );
  return { accounts, epoch };
}

async function searchStakes(rpc: SolanaRpc, wallet: string) {
  const filters = [{ dataSize: stakeAccountSize }, { memcmp: { offset: withdrawerOffset, bytes: wallet } }];
  const answer = await rpc.request('getProgramAccounts', [stakeProgram, { ...parsed, filters }]);
  return listOf(answer ?? [])
    .map(foundStakeAccountIn)
    .filter((account) => account !== null);
}

/** Null when the node doesn't tell. */
async function readPace(rpc: SolanaRpc): Promise<number | null> {
  try {
    return slotPaceIn(await rpc.request('getRecentPerformanceSamples', [10]));
  } catch (error) {
    AppLogger.d(`Solana pace unknown: ${error}`);
    return null;
  }
}
