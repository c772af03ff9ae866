import { plural } from './plural';

export const SendMessages = {
  saplingParamsBodyPay: (size: string) =>
    `This address can only receive in the older Sapling pool. Paying it needs the Sapling proving files (about ${size}), downloaded once and kept on this device.`,
  saplingParamsBodySpend: (size: string) =>
    `Part of this payment comes from funds in the older Sapling pool. Spending them needs the Sapling proving files (about ${size}), downloaded once and kept on this device.`,
  sendAddressErrorInvalid: (network: string) => `This doesn't look like a valid ${network} address`,
  sendArrivalHours: (hours: number) => `~${hours} hr`,
  sendArrivesHours: (hours: number) =>
    plural(hours, { one: 'arrives in about an hour', other: `arrives in about ${hours} hours` }),
  sendArrivesMinutes: (minutes: number) => `arrives in about ${minutes} min`,
  sendAvailable: (amount: string) => `${amount} available`,
  sendFeeNeedNative: (ticker: string) => `Add ${ticker} to cover the network fee`,
  sendFeeNote: (amount: string, ticker: string) => `The network fee is ${amount} ${ticker}.`,
  sendFeeRateGwei: (rate: string) => `${rate} gwei`,
  sendFeeRateSatPerVb: (rate: string) => `${rate} sat/vB`,
  sendFeeUpTo: (amount: string) => `Up to ${amount}`,
  sendLocked: (amount: string, ticker: string) => `${amount} ${ticker} locked until confirmed`,
  sendMemoCounter: (length: number, maximum: number) => `${length} / ${maximum}`,
  sendNetworkBadge: (ticker: string, network: string) => `${ticker} on ${network}`,
  sendReviewAccountSetupCaption: (token: string) => `Opens their ${token} account. Only needed once.`,
  sendReviewTotalPlus: (amount: string) => `+ ${amount}`,
  sendReviewUnderCent: (amount: string) => `< ${amount}`,
  sendScanWrongNetwork: (coin: string) =>
    `That payment request isn't for your ${coin} wallet. Switch wallets to pay it.`,
  sendSettlesIn: (minutes: number) => `Settles in about ${minutes} min`,
  sendShareSubject: (coin: string) => `${coin} transaction`,
  sendTxSplitNote: (count: number) => `This send was split into ${count} transactions.`,
  sendViewOnExplorer: (explorer: string) => `View on ${explorer}`,
} as const;
