export const KitMessages = {
  back: 'Back',
  close: 'Close',
  clearDate: 'Clear date',
  transferPending: 'Pending',
  transferConfirmed: 'Confirmed',
  transferComplete: 'Complete',
} as const;
