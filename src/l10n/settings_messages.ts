export const SettingsMessages = {
  settingsAppVersion: (version: string, build: string) => `Version ${version} (${build})`,
} as const;
