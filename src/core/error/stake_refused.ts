import { registerErrorClasses } from '#/platform/wire/error_classes';
import type { Asset } from '../assets/asset';
import { exactAmountText } from './exact_amount_text';
import { Failure } from './failures';
import { TransactionException } from './transaction_errors';

export type StakeRefusal = keyof typeof sentences;

const sentences = {
  belowMinimum: 'This is below the minimum stake.',
  keepForFees: 'Leave a little unstaked to pay network fees later. Max stakes the most you can.',
  validatorNotVoting: 'This validator has stopped voting. Choose another one.',
  rewardsPaying: 'The network is paying out rewards. Try again in a few minutes.',
  locked: 'This stake is locked until a later date.',
  notNow: "This stake can't do that right now. Pull down to refresh.",
  mayArrive: 'Your last try may still go through. Nothing was sent now: your stakes show what becomes of it.',
  hasArrived:
    'Your last try did go through after all: see your stakes. Continue only if you want to do the same again.',
} as const;

export class StakeRefusedException extends TransactionException {
  constructor(
    message: string,
    readonly refusal: StakeRefusal,
    readonly amount: bigint | null = null,
  ) {
    super(message);
  }

  /** `asset` is what is staked: the exception doesn't know it, and without it no amount can be shown. */
  override toFailure(asset: Asset | null = null): Failure {
    return new StakeRefusedFailure(this.message, this.refusal, asset, this.amount);
  }
}

export class StakeRefusedFailure extends Failure {
  constructor(
    message: string,
    readonly refusal: StakeRefusal,
    readonly asset: Asset | null = null,
    readonly amount: bigint | null = null,
  ) {
    super(message);
  }

  override localizedMessage(): string {
    const { refusal, asset, amount } = this;
    if (asset !== null && amount !== null) {
      if (refusal === 'belowMinimum') {
        return `The minimum stake is ${exactAmountText(amount, asset)}.`;
      }
      if (refusal === 'keepForFees') {
        return `Leave at least ${exactAmountText(amount, asset)} unstaked to pay network fees later. Max stakes the most you can.`;
      }
    }
    return sentences[refusal];
  }
}

registerErrorClasses([StakeRefusedException]);
