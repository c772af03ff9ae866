import { plural } from './plural';

export const HomeMessages = {
  address: 'Address',
  receive: 'Receive',
  activity: 'Activity',
  settings: 'Settings',
  recoveryPhrase: 'Recovery phrase',

  openingWallet: 'Opening wallet…',
  notConnected: 'Not connected',
  connecting: 'Connecting…',
  synced: 'Synced',
  syncFailed: 'Sync failed',

  lockedAmountsLocked: (amount: string) => `${amount} locked`,
  lockedConfirmations: (confirmations: number, required: number) =>
    `${confirmations} of ${required} confirmations`,
  lockedMoreAssets: (count: number) => `+${count} more`,
  lockedUnlocksInMin: (minutes: number) => `Unlocks in ~${minutes} min`,

  migrationCardBody: (count: number) =>
    `${plural(count, { one: '1 note', other: `${count} notes` })} still ${plural(count, { one: 'sits', other: 'sit' })} in the older Orchard pool. Moving them to Ironwood keeps your funds on the current pool; each step is one transaction with a small network fee.`,
  migrationCardProgress: (percent: number) => `${percent}% moved`,

  offlineBannerFrom: (when: string) => `Showing balances from ${when}`,
  offlineWhenDate: (date: string, time: string) => `${date} at ${time}`,
  offlineWhenYesterday: (time: string) => `yesterday at ${time}`,

  recoveryStatusElapsed: (duration: string) => `Scanning for ${duration}`,
  recoveryStatusRoughEta: (duration: string) => `Roughly ${duration} remaining`,

  shieldCardBody: (amount: string) => `${amount} is public on-chain. Shield it to keep it private.`,
  shieldConfirmTitle: (amount: string) => `Shield ${amount}?`,
  shieldSubmitted: (amount: string) => `Shielding ${amount} — it shows as shielded once confirmed.`,

  syncDetailsApproximateProgress: (percent: number) => `About ${percent}%`,
  syncDetailsBlocksValue: (current: string, total: string) => `${current} of ${total}`,
  syncDetailsDownloadKbValue: (speed: string) => `${speed} KB/s`,
  syncDetailsDownloadMbValue: (speed: string) => `${speed} MB/s`,
  syncDetailsSpeedValue: (speed: string) => `~${speed} blocks/s`,
  syncEtaHoursMinutes: (hours: number, minutes: number) => `${hours}h ${minutes}m left`,
  syncEtaMinutes: (minutes: number) => `${minutes}m left`,
  syncScanningApproximatePercent: (percent: number) => `Scanning… about ${percent}%`,
  syncScanningEta: (eta: string) => `Scanning… (${eta})`,
  syncScanningPercent: (percent: number) => `Scanning… ${percent}%`,
  syncScanningPercentEta: (percent: number, eta: string) => `Scanning ${percent}% (${eta})`,
  syncSyncingEta: (eta: string) => `Syncing… (${eta})`,
  syncSyncingPercent: (percent: number) => `Syncing… ${percent}%`,
  syncSyncingPercentEta: (percent: number, eta: string) => `Syncing ${percent}% (${eta})`,

  walletReceivedApprox: (fiat: string) => `≈ ${fiat}`,
  walletReceivedCount: (confirmations: number, required: number) => `${confirmations} of ${required}`,
  walletReceivedPendingBody: (when: string) => `Spendable ${when}. Until then it shows as pending.`,
  walletReceivedSettledBody: (confirmations: number) => `Final after ${confirmations} confirmations.`,
  walletReceivedSpendableNowBody: (remaining: number, eta: string) =>
    `You can spend it now. It becomes final after ${plural(remaining, { one: '1 more confirmation', other: `${remaining} more confirmations` })}, ${eta}.`,
  walletReceivedSpendableSoonBody: (
    spendableAfter: number,
    spendableEta: string,
    finalAfter: number,
    finalEta: string,
  ) =>
    `Spendable after ${plural(spendableAfter, { one: '1 confirmation', other: `${spendableAfter} confirmations` })}, ${spendableEta}. Final after ${finalAfter}, ${finalEta}.`,
  walletReceivedWaitHours: (hours: number) =>
    plural(hours, { one: 'in about an hour', other: `in about ${hours} hours` }),
  walletReceivedWaitMinutes: (minutes: number) => `in about ${minutes} min`,
  walletShowMoreAssets: (count: number) => `Show ${count} more`,
} as const;
