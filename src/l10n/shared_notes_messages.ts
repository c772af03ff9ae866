/**
 * Supplies the texts for turning on shared notes: the explanation, the display name, the PIN check
 * and what can go wrong. The caller picks an entry of `errors` by its key, so renaming one of
 * those keys breaks the code that looks it up.
 */
export const SharedNotesMessages = {
  title: 'Shared notes',
  explanation:
    "Everyone who holds this wallet's seed will see the notes you write on transactions, and you will see theirs. Everything is end-to-end encrypted with keys derived from this wallet. The sync server can never read it.",
  share: 'Share notes with seed holders',

  displayName: 'Display name',
  nameHint: 'Your name',
  nameHelp: 'Shown next to your notes on other devices.',

  confirmTitle: 'Confirm it is you',
  confirmBody: 'Enter your PIN to turn on shared notes.',
  verifying: 'Verifying…',

  errors: {
    nameRequired: 'Enter a display name first.',
    wrongPin: 'Incorrect PIN',
    walletBusy: 'Your wallet is still syncing. Try again once it finishes.',
    unavailable: 'Shared notes are not available for this wallet.',
  },
} as const;
