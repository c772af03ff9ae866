export const HomeMessages = {
  errorTitle: "Couldn't load your wallet",
  connecting: 'Connecting…',
  synced: 'Synced',
  syncFailed: 'Sync failed',
  nodeBehind: 'Node is behind',
  syncing: 'Syncing…',
  scanning: 'Scanning…',
  syncEtaUnderMinute: '<1m left',
  syncChipHint: 'What is my wallet doing?',

  totalBalance: 'Total balance',
  noPrices: 'Prices are missing right now',
  /** In place of an amount that nobody has read yet. */
  unknownAmount: '–',
  hideAmounts: 'Hide amounts',
  showAmounts: 'Show amounts',
  send: 'Send',
  receive: 'Receive',
  swap: 'Swap',
  scan: 'Scan',
  offline: 'Offline',
  settings: 'Settings',
  needsConnection: 'Needs a connection',
  connectedDapps: 'Connected dApps',

  manageAssets: 'Manage assets',
  showLess: 'Show less',

  recentActivity: 'Recent Activity',
  viewAll: 'View all',
  noActivity: 'No activity yet',
  activitySought: 'Looking for transactions…',
  activityUnavailable: "Couldn't load activity. Trying again shortly.",
  activityOffline: 'New transactions will appear when you reconnect.',

  gotIt: 'Got it',

  lockedBadgeHint: 'Part of your balance is locked while it confirms',
  lockedAvailable: 'Available to send now',
  lockedNothingAvailable: 'Nothing available yet',
  lockedUnlocksAnyMoment: 'Unlocks any moment now',
  lockedUnlocksUnderMinute: 'Unlocks in under a minute',
  lockedWhyTitle: 'Why is my balance locked?',
  lockedWhyBody:
    "Coins from a recent send, swap or deposit stay locked until the network confirms them. They'll be spendable automatically. No action needed.",

  lockedShare: (share: string) => `${share} locked until confirmed`,
  lockedAmountsLocked: (amount: string) => `${amount} locked`,
  lockedConfirmations: (confirmations: number, required: number) =>
    `${confirmations} of ${required} confirmations`,
  lockedMoreAssets: (count: number) => `+${count} more`,
  lockedUnlocksInMin: (minutes: number) => `Unlocks in ~${minutes} min`,

  offlineBannerTitle: "You're offline",
  offlineBannerBody: 'Showing your last known balances',
  offlineBannerRetry: 'Retry',
  offlineBannerChecking: 'Checking',

  offlineBannerFrom: (when: string) => `Showing balances from ${when}`,
  offlineWhenDate: (date: string, time: string) => `${date} at ${time}`,
  offlineWhenYesterday: (time: string) => `yesterday at ${time}`,

  nodeBannerFailed: (node: string) => `Can't sync with ${node}`,
  nodeBannerUnread: "Your balance isn't known yet",
  nodeBannerBehind: (node: string, blocks: number) => `${node} is ${blocks} blocks behind`,
  nodeBannerBehindBody: 'The newest payments may be missing',
  nodeBannerDetails: 'Details',

  recoveryTitle: 'Wallet recovery is active',
  recoveryBody: 'Your balance and activity may be incomplete until this scan finishes.',
  recoveryEstimating: 'Estimating time remaining…',
  recoveryStatusElapsed: (duration: string) => `Scanning for ${duration}`,
  recoveryStatusRoughEta: (duration: string) => `Roughly ${duration} remaining`,

  syncDetailsApproximateProgress: (percent: number) => `About ${percent}%`,
  syncEtaHoursMinutes: (hours: number, minutes: number) => `${hours}h ${minutes}m left`,
  syncEtaMinutes: (minutes: number) => `${minutes}m left`,
  syncScanningApproximatePercent: (percent: number) => `Scanning… about ${percent}%`,
  syncScanningEta: (eta: string) => `Scanning… (${eta})`,
  syncScanningPercent: (percent: number) => `Scanning… ${percent}%`,
  syncScanningPercentEta: (percent: number, eta: string) => `Scanning ${percent}% (${eta})`,
  syncSyncingEta: (eta: string) => `Syncing… (${eta})`,
  syncSyncingPercent: (percent: number) => `Syncing… ${percent}%`,
  syncSyncingPercentEta: (percent: number, eta: string) => `Syncing ${percent}% (${eta})`,

  walletShowMoreAssets: (count: number) => `Show ${count} more`,
} as const;
