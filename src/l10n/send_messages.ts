import { plural } from './plural';

export const SendMessages = {
  send: 'Send',
  loadFailure: "Couldn't load your balances",
  syncing:
    "Hang tight while we catch up with the network. You'll be able to send the moment your balance is up to date.",
  unknownAsset:
    "This wallet doesn't recognise the asset that request asks for. Check what you're sending before you continue.",

  to: 'To',
  review: 'Review',

  reviewTitle: 'Review transfer',
  networkFee: 'Network fee',
  confirm: 'Confirm & send',
  sending: 'Sending…',

  prerequisiteTitle: 'One-time download needed',
  downloadAndSend: 'Download and send',
  downloading: 'Downloading…',
  notNow: 'Not now',

  sent: 'Sent!',
  done: 'Done',

  aliasEmpty: 'Enter an alias after @.',
  aliasMalformed: 'Use lowercase a-z and 0-9 only.',
  aliasNotFound: 'Alias not found',
  aliasResolving: (alias: string) => `Resolving @${alias}…`,
  aliasUnresolved: 'Alias not yet resolved. Wait a moment, or check the name.',
  noFeeRate: 'No fee rate available yet — check your connection and try again',
  feeChanged: 'The network fee changed while attaching your memo — please review and confirm again',
  transferChanged: 'This payment had to be prepared anew and has changed — please review and confirm again',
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
