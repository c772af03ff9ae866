import { token } from '#/toolkit/locator';
import type { CloudRestoreRunner } from './cloud_restore_runner';

/** Registered where there is a cloud to restore from. In a file of its own, for those who only ask whether there is. */
export const cloudRestoreRunnerToken = token<CloudRestoreRunner>('CloudRestoreRunner');
