import type { SolanaPendingSend } from '../state/solana_pending_send';
import type { SolanaStakeAccount } from '../state/solana_stake_account';
import type { SolanaState } from '../state/solana_state';

type Accounts = ReadonlyMap<string, SolanaStakeAccount>;

interface LandedStep {
  readonly at: number;
  readonly send: SolanaPendingSend;
}

interface AccountsWithSteps {
  readonly accounts: Accounts;
  /** Where a step is not seen in the network yet. */
  readonly settling: ReadonlySet<string>;
}

/** Nodes can lag behind the one that took the step. What isn't seen after this time isn't so. */
const longestWaitMs = 120_000;

/** The wallet's own steps: people see them at once, though the network is asked for its stakes only at times. */
export class StakeSteps {
  readonly #elapsed: () => number;
  /** By stake account. */
  readonly #landed = new Map<string, LandedStep>();

  constructor(elapsed: () => number) {
    this.#elapsed = elapsed;
  }

  /** Whether a landed step waits until a read shows it. */
  get isWaiting(): boolean {
    return this.#landed.size > 0;
  }

  noteLanded(send: SolanaPendingSend): void {
    this.#landed.set(send.to, { at: this.#elapsed(), send });
  }

  /** Forgets what these accounts show, and what should long have been seen. */
  settle(accounts: Accounts): void {
    for (const [address, step] of this.#landed) {
      if (isStepShown(step.send, accounts.get(address)) || !this.#isRecent(step)) {
        this.#landed.delete(address);
      }
    }
  }

  /** The accounts as they were read, with the steps that the read doesn't show. */
  over(state: SolanaState): AccountsWithSteps {
    const accounts = new Map(state.stakeAccounts);
    const settling = new Set<string>();
    for (const [address, send] of this.#latestSteps(state)) {
      const account = accounts.get(address);
      if (!isStepShown(send, account)) {
        settling.add(address);
        takeStep(accounts, send, state);
      }
    }
    return { accounts, settling };
  }

  #latestSteps({ pendingSends, stakesReadAt }: SolanaState): ReadonlyMap<string, SolanaPendingSend> {
    const landed = [...this.#landed.values()].filter((step) => this.#isRecent(step));
    // Stored times have no milliseconds.
    const isUnread = ({ sentAt }: SolanaPendingSend) => sentAt + 1_000 > (stakesReadAt ?? 0);
    const pending = [...pendingSends.values()].filter(
      (send) =>
        send.stakeKind !== null && (send.fate === 'open' || (send.fate !== 'failed' && isUnread(send))),
    );
    const latest = new Map<string, SolanaPendingSend>();
    for (const send of [...landed.map((step) => step.send), ...pending]) {
      if (send.sentAt >= (latest.get(send.to)?.sentAt ?? 0)) {
        latest.set(send.to, send);
      }
    }
    return latest;
  }

  #isRecent({ at }: LandedStep): boolean {
    return this.#elapsed() - at < longestWaitMs;
  }
}

function isStepShown({ stakeKind, voter }: SolanaPendingSend, account?: SolanaStakeAccount): boolean {
  switch (stakeKind) {
    case 'stake':
      return account?.until === null && (voter === null || account.voter === voter);
    case 'unstake':
      return !account || account.until !== null;
    case 'withdraw':
      return !account;
    case null:
      return true;
  }
}

function takeStep(
  accounts: Map<string, SolanaStakeAccount>,
  { amount, setup, stakeKind, to, voter }: SolanaPendingSend,
  { address: wallet, stakeEpoch }: SolanaState,
): void {
  const epoch = stakeEpoch?.epoch ?? null;
  const account = accounts.get(to);
  if (stakeKind === 'stake') {
    accounts.set(to, {
      address: to,
      lamports: amount + setup,
      staker: wallet,
      withdrawer: wallet,
      voter,
      stake: amount,
      from: epoch,
      until: null,
      lockEpoch: 0,
      lockUntil: 0,
      custodian: null,
    });
  } else if (stakeKind === 'withdraw') {
    accounts.delete(to);
  } else if (account && epoch !== null) {
    accounts.set(to, { ...account, until: epoch });
  }
}
