export const SeedViewMessages = {
  confirmIdentityTitle: "Confirm it's you",
  confirmIdentityBody: 'Enter your password to continue to your seed and keys.',
  verifying: 'Verifying…',

  riskTitle: 'Before you continue',
  riskWarning:
    'Anyone with your seed or secret keys can access your funds. Make sure no one is watching and never share or photograph them.',
  riskUnderstood: 'I understand the risks and want to view my seed and keys.',
  reveal: 'Reveal seed & keys',
  revealing: 'Revealing…',

  revealedTitle: 'Your seed & keys',
  revealedWarning:
    'Anyone with this phrase can access your funds. If you copy it, paste it somewhere safe and clear your clipboard afterwards.',
  tapToReveal: 'Tap to reveal',
  showSecret: 'Reveal',
  hideSecret: 'Hide',
  copy: 'Copy',
  /** "Copy: Secret view key", for who can't see beside what the button stands. */
  actionOn: (action: string, section: string) => `${action}: ${section}`,
  copyPhrase: 'Copy phrase',
  phraseCopied: 'Recovery phrase copied to clipboard',

  seedTitle: 'Mnemonic seed',
  seedBody:
    'The full backup of this wallet. Anyone with these words can restore the wallet and spend everything in it.',
  passphraseTitle: 'Passphrase',
  passphraseBody:
    'This wallet was restored with a passphrase. You need both the words and this passphrase to recover it — the words alone open a different, empty wallet.',
  derivationTitle: 'Address format',
  derivationBody: 'When restoring in another app, choose this address format so your balance appears.',
  heightTitle: 'Birthday (restore height)',
  heightBody:
    'The block height your history starts at. Enter it when restoring in another app so the scan starts here instead of at the beginning of the chain.',
  fullViewingKeyTitle: 'Unified full viewing key',
  fullViewingKeyBody:
    'Sees your whole history — every payment in and out — but cannot spend. Share it only to give someone read access to this wallet.',
  secretViewKeyTitle: 'Secret view key',
  secretViewKeyBody:
    'Lets someone see your incoming transactions and balance, but not spend. Share it only if you want to give read access to this wallet.',
  publicViewKeyTitle: 'Public view key',
  publicViewKeyBody: 'The public half of the view key. Part of your address, safe to share.',
  watchOnly: 'This is a watch-only wallet, so it holds no secret spend key and cannot sign transactions.',
  secretSpendKeyTitle: 'Secret spend key',
  secretSpendKeyBody:
    'Signs outgoing transactions. Anyone with this key can spend your funds. Never share it.',
  publicSpendKeyTitle: 'Public spend key',
  publicSpendKeyBody: 'The public half of the spend key. Part of your address, safe to share.',

  withheldTitle: 'Held server-side',
  withheldBody:
    "This wallet is custodial: your recovery phrase is held securely on the server and isn't shown in the app. Your funds stay accessible by signing in to this wallet.",
} as const;
