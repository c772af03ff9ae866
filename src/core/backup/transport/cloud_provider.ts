/** Whose store the cloud backup lies in. */
export type CloudProvider = 'icloud' | 'googleDrive';

/** Every device that this app runs on has the same cloud. */
export const deviceCloudProvider: CloudProvider = 'googleDrive';

/** How the device, messages and stored states spell them. */
export const cloudProviderNames: Readonly<Record<CloudProvider, string>> = {
  icloud: 'icloud',
  googleDrive: 'drive',
};
