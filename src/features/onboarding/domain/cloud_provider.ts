/** Whose store the cloud backup lies in. */
export type CloudProvider = 'icloud' | 'googleDrive';
