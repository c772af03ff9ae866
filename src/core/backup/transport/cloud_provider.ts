/** Whose store the cloud backup lies in. */
export type CloudProvider = 'icloud' | 'googleDrive';

/** How the device, messages and stored states spell them. */
export const cloudProviderNames: Readonly<Record<CloudProvider, string>> = {
  icloud: 'icloud',
  googleDrive: 'drive',
};
