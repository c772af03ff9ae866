/** Where the secure storage has the keyset that seals what is new. Without one the backup is off. */
export const currentKeysetKey = 'cloud_backup_keyset_v1';
