import { token } from '#/toolkit/locator';

/** Whether this device has a cloud to keep backups in: see `hasCloudStore`. It is known from the start. */
export const hasCloudToken = token<boolean>('hasCloud');
