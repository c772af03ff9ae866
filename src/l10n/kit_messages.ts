export const KitMessages = {
  back: 'Back',
  close: 'Close',
  clearDate: 'Clear date',
  transferPending: 'Pending',
  transferConfirmed: 'Confirmed',
  transferComplete: 'Complete',

  historyStatusPending: (confirmations: number, required: number) =>
    `${confirmations}/${required} confirmations`,
} as const;
