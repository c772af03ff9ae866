/** Whose store the cloud backup lies in. A folder is one of a computer, which any cloud may keep in step with others. */
export type CloudProvider = 'icloud' | 'googleDrive' | 'folder';

/** Every device that this app runs on has the same cloud. */
export const deviceCloudProvider: CloudProvider = 'folder';

/** How the device, messages and stored states spell them. A folder has always been told as a drive. */
export const cloudProviderNames: Readonly<Record<CloudProvider, string>> = {
  icloud: 'icloud',
  googleDrive: 'drive',
  folder: 'drive',
};
