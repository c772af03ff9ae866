export const CloudBackupOfferMessages = {
  turnOn: 'Turn on Cloud Backup',
  notNow: 'Not now',
  laterInSettings: 'You can turn it on later in Settings → Backup Manager.',
  writeDownPhrase:
    'Your seed phrase, in Settings → Show seed & keys, works on any phone, even without this account, so write it down too.',

  isOn: 'Cloud Backup is on',
  soon: 'This wallet will be added to the backup shortly. You can check on it in Settings → Backup Manager.',
  keepsTrying:
    'Cloud Backup will keep trying and add this wallet when it can. You can check on it in Settings → Backup Manager.',
  proceed: 'Continue',
} as const;
