import { cloudFolder } from '#/l10n/cloud_folder';
import type { CloudProvider } from './cloud_provider';

const names: Record<CloudProvider, string> = {
  icloud: 'iCloud',
  googleDrive: 'Google Drive',
  folder: cloudFolder,
};

/** What users know the store of their cloud backup as. */
export function providerName(provider: CloudProvider | null): string {
  return provider ? names[provider] : 'the cloud';
}
