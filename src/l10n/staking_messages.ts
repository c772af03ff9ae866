/*
 * Supplies the wording for staking: the card, the list of stakes, choosing a validator, and the
 * reviews and results of staking, unstaking and withdrawing. The functions at the top only fill in
 * values that are already formatted, apart from the three duration helpers, which take numbers and
 * hand a singular and a plural form to `plural`. A duration text made that way fits into the
 * sentences that take a `duration`. Where no duration is at hand, the variants ending in `Soon` or
 * `WithEpoch` name the end of the epoch instead.
 */
import { plural } from './plural';

export const StakingMessages = {
  // The number is not rounded here: 2.5 would put "about 2.5 days" in the other form, so callers
  // pass whole days. The word "about" is already included, so sentences that embed the result must
  // not add it again.
  stakingAboutDays: (days: number) => plural(days, { one: 'about 1 day', other: `about ${days} days` }),
  stakingAboutHours: (hours: number) => plural(hours, { one: 'about 1 hour', other: `about ${hours} hours` }),
  stakingAboutMinutes: (minutes: number) =>
    plural(minutes, { one: 'about 1 minute', other: `about ${minutes} minutes` }),
  // No ticker is added, so `amount` has to bring its own unit, as in "Minimum 1 SOL". The same
  // holds for the other staking texts that take an amount.
  stakingAmountMinimum: (amount: string) => `Minimum ${amount}`,
  stakingCardEmpty: (ticker: string) => `Earn rewards on your ${ticker}`,
  stakingCardStaked: (amount: string) => `${amount} staked`,
  // The percent sign is added here: pass '5', not '5%', to get "5% commission".
  stakingCommission: (percent: string) => `${percent}% commission`,
  // `duration` follows the word "in", so it must be a span such as "about 2 days", not a date.
  stakingDoneBody: (amount: string, validator: string, duration: string) =>
    `${amount} with ${validator}. It starts earning in ${duration}.`,
  // Takes the place of `stakingDoneBody` when there is no duration to name.
  stakingDoneBodySoon: (amount: string, validator: string) =>
    `${amount} with ${validator}. It starts earning when this epoch ends.`,
  stakingEmptyBody: (ticker: string) =>
    `Stake ${ticker} with a validator to earn rewards. Unstaking takes up to about 2 days.`,
  stakingLastReward: (amount: string) => `Last reward ${amount}`,
  stakingReadyIn: (duration: string) => `Ready to withdraw in ${duration}`,
  stakingStakeCta: (ticker: string) => `Stake ${ticker}`,
  stakingStartsIn: (duration: string) => `Starts earning in ${duration}`,
  // Tells the user to tap Withdraw, which is the label under `withdraw`; if that label changes,
  // this text and `stakingUnstakeBodySoon` have to change with it.
  stakingUnstakeBody: (amount: string, duration: string) =>
    `${amount} stops earning and can be withdrawn when this epoch ends, in ${duration}. Then tap Withdraw to move it back to your wallet.`,
  stakingUnstakeBodySoon: (amount: string) =>
    `${amount} stops earning and can be withdrawn when this epoch ends. Then tap Withdraw to move it back to your wallet.`,
  stakingWithdrawBody: (amount: string) => `${amount} goes back to your wallet.`,

  staking: 'Staking',
  staked: 'Staked',
  yourStakes: 'Your stakes',
  refreshFailed: "Couldn't update. Pull down to try again.",
  emptyTitle: 'No stakes yet',
  otherValidator: 'Other validator',
  notVoting: 'This validator has stopped voting, so this stake earns nothing. Unstake it to move it.',
  startsWithEpoch: 'Starts earning when this epoch ends',
  readyWithEpoch: 'Ready to withdraw when this epoch ends',
  statuses: {
    starting: 'Starting',
    active: 'Active',
    unstaking: 'Unstaking',
    withdrawable: 'Ready to withdraw',
  },

  unstake: 'Unstake',
  withdraw: 'Withdraw',
  unstakeNotStarted: "This stake hasn't started earning yet, so you can withdraw it straight after.",
  unstakeSent: 'Unstake sent',
  withdrawalSent: 'Withdrawal sent',

  chooseValidator: 'Choose a validator',
  validatorsFailed: "Couldn't load validators.",
  noValidators: 'No validators are available right now. Try again later.',
  reviewTitle: 'Review stake',
  youAreStaking: "You're staking",
  validator: 'Validator',
  setupReturned: 'Returned when you withdraw',
  stake: 'Stake',
} as const;
