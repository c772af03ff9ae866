/**
 * Holds the shell's tab labels and its notice about a payment cut short.
 */
export const ShellMessages = {
  home: 'Home',
  network: 'Network',
  browser: 'Browser',

  tryAgain: 'Try again',

  paymentCutShort:
    'A payment was still being sent when this wallet closed. Your activity shows whether it went through.',
  showActivity: 'Activity',
} as const;
