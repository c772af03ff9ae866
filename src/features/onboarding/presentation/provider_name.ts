import type { CloudProvider } from '#/core/backup/transport/cloud_provider';
import { cloudFolder } from '#/l10n/cloud_folder';

const names: Record<CloudProvider, string> = {
  icloud: 'iCloud',
  googleDrive: 'Google Drive',
  folder: cloudFolder,
};

/** What users know the store of their cloud backup as. */
export function providerName(provider: CloudProvider | null): string {
  return provider ? names[provider] : 'the cloud';
}
