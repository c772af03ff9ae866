import { plural } from './plural';

export const IncomingPaymentMessages = {
  title: 'Payment received',
  noteCaption: 'Message from the sender',
  done: 'Done',
  viewTransaction: 'View transaction',

  confirming: 'Confirming',
  readyToSpend: 'Ready to spend',
  fullyConfirmed: 'Fully confirmed',
  waitUnderMinute: 'in under a minute',

  walletReceivedApprox: (fiat: string) => `≈ ${fiat}`,
  walletReceivedCount: (confirmations: number, required: number) => `${confirmations} of ${required}`,
  walletReceivedPendingBody: (when: string) => `Spendable ${when}. Until then it shows as pending.`,
  walletReceivedSettledBody: (confirmations: number) =>
    `Final after ${plural(confirmations, { one: '1 confirmation', other: `${confirmations} confirmations` })}.`,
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
} as const;
