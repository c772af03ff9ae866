import type { CloudProvider } from '#/core/backup/transport/cloud_provider';

const names: Record<CloudProvider, string> = { icloud: 'iCloud', googleDrive: 'Google Drive' };

/** What users know the store of their cloud backup as. */
export function providerName(provider: CloudProvider | null): string {
  return provider ? names[provider] : 'the cloud';
}
