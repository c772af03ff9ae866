import { solanaValidators } from '#/config/solana_validators';
import type { DeviceClock } from '#/platform/clock/device_clock';
import { AppLogger } from '../../../utils/logger';
import { type StakeValidator, StakingSnapshot } from '../../staking_snapshot';
import { integerOrNull } from '../rpc/solana_answers';
import { naming } from '../rpc/solana_node_errors';
import type { SolanaRpc } from '../rpc/solana_rpc';
import type { SolanaAccess } from '../solana_access';
import type { SolanaPendingSend } from '../state/solana_pending_send';
import { readStakes } from './read_stakes';
import { epochEndOf } from './stake_epoch';
import { StakeNetwork, validatorCall } from './stake_network';
import { stakePositions } from './stake_positions';
import { StakeRewards } from './stake_rewards';
import { StakeSteps } from './stake_steps';

/** Percent. */
const wholeReward = 100;
const retryPauseMs = 60_000;
const longestAgeMs = 30 * 60_000;

interface SolanaStakesParts {
  readonly access: SolanaAccess;
  readonly clock: DeviceClock;
  /** A read has found that another amount is staked. */
  readonly onNews: () => void;
}

/** What the wallet has staked. Whoever wants to know it anew shares the read that runs. */
export class SolanaStakes {
  readonly network = new StakeNetwork();
  readonly #parts: SolanaStakesParts;
  readonly #rewards: StakeRewards;
  readonly #steps: StakeSteps;
  #reading: Promise<void> | null = null;
  /** The next pass reads, however new the last read is. */
  #isDue = true;
  #triedAt: number | null = null;
  #hasFailed = false;

  constructor(parts: SolanaStakesParts) {
    this.#parts = parts;
    this.#rewards = new StakeRewards(parts.access);
    this.#steps = new StakeSteps(() => parts.clock.elapsed());
  }

  expire(): void {
    this.#isDue = true;
  }

  /** Any of the wallet's sends has landed, or failed. */
  noteSettled(send: SolanaPendingSend): void {
    if (send.stakeKind !== null && send.fate !== 'failed') {
      this.#steps.noteLanded(send);
      this.expire();
    }
  }

  /** For the end of a pass, which waits only for the first read that the wallet ever does. Never rejects. */
  async refreshIfStale(): Promise<void> {
    if (!this.#isStale()) {
      return;
    }
    const reading = this.#refresh().catch((error) => {
      AppLogger.d(`Solana stakes not read (non-fatal): ${error}`);
    });
    if (this.#parts.access.state().stakesReadAt === null) {
      await reading;
    }
  }

  /** Waits for a read that runs. Never rejects. */
  async whenIdle(): Promise<void> {
    await this.#reading?.catch(() => {});
  }

  async snapshot({ refresh = false } = {}): Promise<StakingSnapshot> {
    const { access } = this.#parts;
    access.state();
    if (refresh) {
      await naming('Could not read the stakes', () => this.#refresh());
    }
    const state = access.state();
    const { stakeEpoch, stakesReadAt } = state;
    return new StakingSnapshot({
      positions: stakePositions(state, this.#steps, this.network),
      minimum: this.network.minimum,
      readAt: stakesReadAt === null ? null : new Date(stakesReadAt),
      epochEndsAt: stakeEpoch && new Date(epochEndOf(stakeEpoch)),
    });
  }

  /** Those of the list with whom a stake earns something now. */
  async validators(): Promise<readonly StakeValidator[]> {
    const { access } = this.#parts;
    access.state();
    return naming('Could not read the validators', async () => {
      const rpc = await access.rpc();
      const answers = await Promise.all(
        solanaValidators.map(({ vote }) => rpc.request(...validatorCall(vote))),
      );
      return solanaValidators.flatMap(({ name, vote }, place) => {
        const entry = this.network.readValidator(vote, answers[place]);
        const commission = entry && commissionIn(entry);
        return entry && commission !== wholeReward ? [{ vote, name, commission }] : [];
      });
    });
  }

  /** With the accounts' deposits. */
  balance(): bigint {
    const { accounts } = this.#steps.over(this.#parts.access.state());
    return [...accounts.values()].reduce((sum, { lamports }) => sum + lamports, 0n);
  }

  #isStale(): boolean {
    const { access, clock } = this.#parts;
    if (this.#reading) {
      return false;
    }
    if (this.#isDue) {
      return true;
    }
    const hasPaused = this.#triedAt === null || clock.elapsed() - this.#triedAt >= retryPauseMs;
    if (this.#hasFailed) {
      return hasPaused;
    }
    if (this.#steps.isWaiting) {
      return true;
    }
    const { stakeAccounts, stakeEpoch, stakesReadAt } = access.state();
    if (!hasPaused || stakeAccounts.size === 0 || stakesReadAt === null) {
      return false;
    }
    const now = clock.now();
    const epochEnd = stakeEpoch ? epochEndOf(stakeEpoch) : null;
    const hasEpochEnded = epochEnd !== null && stakesReadAt < epochEnd && now > epochEnd;
    return hasEpochEnded || now - stakesReadAt >= longestAgeMs;
  }

  #refresh(): Promise<void> {
    this.#reading ??= this.#read().finally(() => {
      this.#reading = null;
    });
    return this.#reading;
  }

  async #read(): Promise<void> {
    const { access, clock, onNews } = this.#parts;
    this.#isDue = false;
    this.#triedAt = clock.elapsed();
    this.#hasFailed = true;
    const rpc = await access.rpc();
    const { accounts, epoch } = await readStakes(access, rpc, {
      network: this.network,
      now: () => clock.now(),
    });
    if (access.isClosed) {
      return;
    }
    const rewardsEpoch = epoch.epoch - 1;
    const voters = new Set([...accounts.values()].flatMap(({ voter }) => voter ?? []));
    const [rewards] = await Promise.all([
      this.#rewards.read(rpc, accounts, rewardsEpoch),
      ...[...voters].map((vote) => this.#readVoting(rpc, vote)),
    ]);
    if (access.isClosed) {
      return;
    }
    const before = this.balance();
    const state = access.state();
    this.#steps.settle(accounts);
    state.stakeAccounts = accounts;
    state.stakeEpoch = epoch;
    state.stakesReadAt = epoch.at;
    if (rewards) {
      state.stakeRewards = rewards;
      state.rewardsEpoch = rewardsEpoch;
    }
    this.#hasFailed = false;
    await access.save();
    if (!access.isClosed && this.balance() !== before) {
      onNews();
    }
  }

  async #readVoting(rpc: SolanaRpc, vote: string): Promise<void> {
    try {
      this.network.readValidator(vote, await rpc.request(...validatorCall(vote)));
    } catch (error) {
      AppLogger.d(`Solana validator status unknown: ${error}`);
    }
  }
}

/** Percent. */
function commissionIn({
  commission,
  inflationRewardsCommissionBps,
}: Readonly<Record<string, unknown>>): number | null {
  const hundredths = integerOrNull(inflationRewardsCommissionBps);
  const percent = integerOrNull(commission);
  if (hundredths !== null) {
    return Number(hundredths) / 100;
  }
  return percent === null ? null : Number(percent);
}
