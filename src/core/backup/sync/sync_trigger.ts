/** Why a sync begins. "manual" is the user's "Back up now", "enable" the first one after switching the backup on. */
export type SyncTrigger = 'manual' | 'enable' | 'foreground' | 'localChange' | 'periodic' | 'retry';

/** Whether the user waits for it. */
export const isUserTrigger = (trigger: SyncTrigger): boolean => trigger === 'manual' || trigger === 'enable';
