import { plural } from './plural';

export const PoolMessages = {
  poolBreakdownTitle: 'Balance by pool',
  poolBreakdownBody: 'Your shielded and transparent balances add up to the total shown on the home screen.',
  poolTransparent: 'Transparent',
  poolSapling: 'Sapling (shielded)',
  poolOrchard: 'Orchard (shielded)',
  poolIronwood: 'Ironwood (shielded)',
  poolShieldedTotal: 'Shielded total',
  poolBreakdownNote:
    'Shielded balances are private: amounts and addresses are hidden on-chain. A transparent balance is public, like Bitcoin.',

  shieldCardTitle: 'Shield your funds',
  shieldCardNote: 'A small fee comes out of the amount.',
  shieldLater: 'Later',
  shieldNow: 'Shield now',
  shieldTransparentFunds: 'Shield transparent funds',
  shieldReceiptBody:
    'This payment arrived at your transparent address, so its amount is public on-chain. Shielding moves your whole transparent balance to your own shielded address.',
  shieldCardBody: (amount: string) => `${amount} is public on-chain. Shield it to keep it private.`,

  shieldConfirmBody:
    'Your whole transparent balance moves to your own shielded address. Nothing leaves your wallet.',
  shieldConfirmFee: 'Network fee',
  shieldConfirm: 'Shield',
  shieldCancel: 'Cancel',
  shieldConfirmTitle: (amount: string) => `Shield ${amount}?`,
  shieldSubmitted: (amount: string) => `Shielding ${amount} — it shows as shielded once confirmed.`,

  migrationCardTitle: 'Upgrade your shielded funds',
  migrationRunStep: 'Run next step',
  migrationRunning: 'Running…',
  migrationStepSplit: 'Step done: a large note was split so the next step can move it.',
  migrationStepMoved: 'Step done: notes moved to Ironwood. They show as shielded once confirmed.',
  migrationComplete: 'Migration complete — all shielded funds are on Ironwood.',
  migrationNothingToDo: 'Nothing to move right now — try again once your recent transactions confirm.',
  migrationCardBody: (count: number) =>
    `${plural(count, { one: '1 note', other: `${count} notes` })} still ${plural(count, { one: 'sits', other: 'sit' })} in the older Orchard pool. Moving them to Ironwood keeps your funds on the current pool; each step is one transaction with a small network fee.`,
  migrationCardProgress: (percent: number) => `${percent}% moved`,
} as const;
