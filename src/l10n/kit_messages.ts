export const KitMessages = {
  back: 'Back',
  close: 'Close',
  transferPending: 'Pending',
  transferConfirmed: 'Confirmed',
  transferComplete: 'Complete',
} as const;
