/**
 * Holds the fixed wording that urges writing down a seed phrase. Two bodies exist because
 * firstBody also says that the wallet now holds money, while body gives the advice alone.
 */
export const BackupPromptMessages = {
  title: 'Back up your seed phrase now',
  firstBody:
    'This wallet holds money now. Its seed phrase is the only way to restore it if you lose your phone, so write it down and keep it somewhere safe.',
  body: "It's the only way to restore this wallet if you lose your phone. Write it down and keep it somewhere safe.",
  showSeed: 'Show seed phrase',
  checkCloudBackup: 'Check Cloud Backup',
  turnOnCloudBackup: 'Turn on Cloud Backup',
} as const;
