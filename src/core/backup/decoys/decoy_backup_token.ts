/*
 * Lets code look up the `DecoyBackup` while importing only its type.
 */
import { token } from '#/toolkit/locator';
import type { DecoyBackup } from './decoy_backup';

export const decoyBackupToken = token<DecoyBackup>('DecoyBackup');
