export const SettingsMessages = {
  settings: 'Settings',
  recoveryPhrase: 'Recovery phrase',
  addressBook: 'Address book',
  aliases: 'Aliases',

  settingsAppVersion: (version: string, build: string) => `Version ${version} (${build})`,
} as const;
