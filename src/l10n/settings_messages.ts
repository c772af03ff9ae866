/**
 * Holds the fixed English wording of the settings screens, grouped by section, with the dialogs
 * and short notices that belong to them. Callers read a text by its key; nothing is computed or
 * remembered here, so the order of reading does not matter. Where one row has several wordings,
 * they sit in a nested record, as in `cloudBackup` and `hideDustBody`, and the caller picks the
 * key for the case at hand. `as const` gives each text its literal type and makes the keys
 * readonly to the compiler, but it does not freeze the object at run time.
 */
export const SettingsMessages = {
  settings: 'Settings',
  on: 'On',
  off: 'Off',
  notKnownYet: '…',

  backupReminderTitle: 'Back up your seed phrase',
  backupReminderBody:
    "Write it down and keep it somewhere safe. It's the only way to restore this wallet if you lose your phone.",
  backupReminderDismiss: 'Dismiss reminder',

  editWallet: 'Edit wallet',
  renameTitle: 'Rename Wallet',
  renameHint: 'Wallet name',
  cancel: 'Cancel',
  save: 'Save',

  security: 'Security',
  appLock: 'App lock & biometrics',
  biometricsOn: 'Biometric unlock on',
  biometricsOff: 'Biometric unlock off',
  backupManager: 'Backup Manager',
  cloudBackup: {
    off: 'Cloud Backup off',
    on: 'Cloud Backup on',
    needsAttention: 'Cloud Backup needs attention',
  },
  duressMode: 'Duress mode',

  general: 'General',
  addressBook: 'Address Book',
  nodes: 'Nodes',
  aliases: 'Aliases',
  connectedSites: 'Connected sites',
  connectedSitesBody: 'Manage dApp permissions',
  haptics: 'Haptic feedback',

  wallet: 'Wallet',
  showSeed: 'Show seed & keys',
  showSeedBody:
    'Store this information safely to recover your wallet in the future. Reveals your seed phrase and secret keys.',
  sharedNotes: 'Shared notes',
  spamFilter: 'Token spam filter',
  spamFilterBody:
    "Hide transfers of tokens that aren't in your token list. Scammers airdrop fake tokens named after websites you should never visit.",
  hideDust: 'Hide dust transfers',
  hideDustBody: {
    advertisements:
      "Hide incoming transfers worth less than a cent. They're spam, sent to many wallets at once.",
    lookalikes:
      "Hide incoming transfers worth less than a cent. Scammers send tiny amounts from lookalike addresses, hoping you'll copy their address from your history later.",
  },

  rescan: 'Rescan wallet',
  rescanBody: 'Re-scan from the start to recover missing funds',
  rescanQuestion: 'Rescan from scratch?',
  rescanWarning:
    'This re-scans the whole chain from the start. It can take a while and your balance and history may look empty until it catches up.',
  rescanConfirm: 'Rescan',
  rescanStarted: 'Rescanning the chain. Balance will update as it catches up',
  rescanFailed: "Couldn't start the rescan. Try again.",

  deleteWallet: 'Delete Wallet',
  deleteWalletBody: 'Remove this wallet from this device',

  legal: 'Legal',
  privacyPolicy: 'Privacy Policy',
  terms: 'Terms of Service',
  eula: 'EULA',
  linkNotOpened: "Couldn't open the link",

  region: 'Region',
  ukPreview: 'Preview as a UK account',
  ukPreviewBody:
    'Hides Swap, Buy and Sell, as UK App Store accounts see the app. Takes effect when you reopen the app.',
  // Both parts are strings and go in as they are, so '2.4.0' and '118' give "Version 2.4.0 (118)".
  // The brackets are part of the template: an empty build would still leave "()" at the end.
  settingsAppVersion: (version: string, build: string) => `Version ${version} (${build})`,
} as const;
