export const KitMessages = {
  back: 'Back',
  close: 'Close',
  undo: 'Undo',
  clearDate: 'Clear date',
  copiedToClipboard: 'Copied to clipboard',
  unexpectedError: 'Something went wrong. Please try again.',
  transferPending: 'Pending',
  transferConfirmed: 'Confirmed',
  transferComplete: 'Complete',

  historyStatusPending: (confirmations: number, required: number) =>
    `${confirmations}/${required} confirmations`,
} as const;
