/*
 * Answers as the decoy backup gateway and passes each call on to the real one, which it imports on
 * demand. The imports of its types vanish at build time and load nothing.
 */
import { isBackupThere } from '#/core/backup/is_backup_there';
import type { RestorePlan } from '#/core/backup/restore/restore_plan';
import type { CloudDecoyBackupGateway } from './data/cloud_decoy_backup_gateway';
import type { DecoyBackupGateway } from './domain/decoy_backup_gateway';

const load = async (): Promise<CloudDecoyBackupGateway> =>
  (await import('./create_decoy_backup_gateway')).createDecoyBackupGateway();

/** Loads the backup's code only when somebody looks at the decoys in it. */
export const lateDecoyBackupGateway = {
  // Asks first whether there is a backup and otherwise answers null without the import. The other
  // methods load at once.
  view: async () => ((await isBackupThere()) ? (await load()).view() : null),
  setSwitchedOn: async (isOn: boolean) => (await load()).setSwitchedOn(isOn),
  restoreMissing: async () => (await load()).restoreMissing(),
  restoreFrom: async (plan: RestorePlan) => (await load()).restoreFrom(plan),
} satisfies DecoyBackupGateway & Pick<CloudDecoyBackupGateway, 'restoreFrom'>;
