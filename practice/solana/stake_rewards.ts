import type { Address, EncodedAccount } from '@solana/kit';
import { readStakeState, withReward } from './stake_state';
import type { Validator } from './validators';

/** What one stake account was paid for one epoch. */
export interface StakeReward {
  readonly amount: bigint;
  /** What the account holds since. */
  readonly postBalance: bigint;
  /** The first one of the next epoch. */
  readonly effectiveSlot: number;
  /** The validator's, in percent. */
  readonly commission: number;
}

/** About 6 % a year. */
const perMillion = 330n;

/** What the network pays to those who stake, and remembers. */
export class StakeRewards {
  readonly #validators: readonly Validator[];
  readonly #paid = new Map<number, ReadonlyMap<Address, StakeReward>>();

  constructor(validators: readonly Validator[]) {
    this.#validators = validators;
  }

  /** By stake account. */
  paidFor(epoch: number): ReadonlyMap<Address, StakeReward> {
    return this.#paid.get(epoch) ?? new Map();
  }

  /** Gives the accounts that earned something in this epoch, with their reward in them. */
  pay(
    accounts: readonly EncodedAccount[],
    { effectiveSlot, epoch }: { readonly epoch: number; readonly effectiveSlot: number },
  ): readonly EncodedAccount[] {
    const rewards = new Map<Address, StakeReward>();
    this.#paid.set(epoch, rewards);
    return accounts.flatMap((account) => {
      const { amount, commission } = this.#earned(account, BigInt(epoch));
      if (amount === 0n) {
        return [];
      }
      const paid = withReward(account, amount);
      rewards.set(account.address, {
        amount,
        postBalance: paid.lamports,
        effectiveSlot,
        commission: commission / 100,
      });
      return paid;
    });
  }

  #earned(account: EncodedAccount, epoch: bigint) {
    const state = readStakeState(account);
    const delegation = state.__kind === 'Stake' ? state.fields[1].delegation : null;
    const validator = this.#validators.find(({ vote }) => vote === delegation?.voterPubkey);
    const isActive =
      delegation !== null && delegation.activationEpoch < epoch && epoch <= delegation.deactivationEpoch;
    if (!isActive || validator?.status !== 'voting') {
      return { amount: 0n, commission: 0 };
    }
    const { commission } = validator;
    const share = BigInt(10_000 - commission);
    return { amount: (delegation.stake * perMillion * share) / 10_000_000_000n, commission };
  }
}
