/**
 * Holds fixed dialog text, with the title, body and button of a dialog sharing a key prefix. Both
 * recovery dialogs tell the user that an interrupted scan starts again, so they must change if
 * scans become resumable.
 */
export const AlertMessages = {
  cancel: 'Cancel',

  stopRecoveryTitle: 'Stop the recovery?',
  stopRecoveryBody:
    'This wallet is still recovering its history. Leaving now stops the scan, and it starts again from the beginning the next time you open the wallet.',
  stopRecoveryCancel: 'Keep recovering',
  stopRecoveryConfirm: 'Stop and continue',

  openRecoveryTitle: 'This wallet needs to recover',
  openRecoveryBody:
    'Opening it starts a history recovery that can take a while. You can use the wallet when that finishes. You can still switch to another wallet meanwhile — the recovery then starts again next time.',
  openRecoveryConfirm: 'Open',

  comingSoonTitle: 'Buy',
  comingSoonBody: "Buy isn't available yet. We'll let you know when it's ready.",
} as const;
