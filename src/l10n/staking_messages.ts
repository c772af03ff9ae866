import { plural } from './plural';

export const StakingMessages = {
  stakingAboutDays: (days: number) => plural(days, { one: 'about 1 day', other: `about ${days} days` }),
  stakingAboutHours: (hours: number) => plural(hours, { one: 'about 1 hour', other: `about ${hours} hours` }),
  stakingAboutMinutes: (minutes: number) =>
    plural(minutes, { one: 'about 1 minute', other: `about ${minutes} minutes` }),
  stakingAmountMinimum: (amount: string) => `Minimum ${amount}`,
  stakingCardEmpty: (ticker: string) => `Earn rewards on your ${ticker}`,
  stakingCardStaked: (amount: string) => `${amount} staked`,
  stakingCommission: (percent: string) => `${percent}% commission`,
  stakingDoneBody: (amount: string, validator: string, duration: string) =>
    `${amount} with ${validator}. It starts earning in ${duration}.`,
  stakingDoneBodySoon: (amount: string, validator: string) =>
    `${amount} with ${validator}. It starts earning when this epoch ends.`,
  stakingEmptyBody: (ticker: string) =>
    `Stake ${ticker} with a validator to earn rewards. Unstaking takes up to about 2 days.`,
  stakingLastReward: (amount: string) => `Last reward ${amount}`,
  stakingReadyIn: (duration: string) => `Ready to withdraw in ${duration}`,
  stakingStakeCta: (ticker: string) => `Stake ${ticker}`,
  stakingStartsIn: (duration: string) => `Starts earning in ${duration}`,
  stakingUnstakeBody: (amount: string, duration: string) =>
    `${amount} stops earning and can be withdrawn when this epoch ends, in ${duration}. Then tap Withdraw to move it back to your wallet.`,
  stakingUnstakeBodySoon: (amount: string) =>
    `${amount} stops earning and can be withdrawn when this epoch ends. Then tap Withdraw to move it back to your wallet.`,
  stakingWithdrawBody: (amount: string) => `${amount} goes back to your wallet.`,
} as const;
