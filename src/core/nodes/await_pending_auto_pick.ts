import { withTimeLimit } from '#/toolkit/timers';
import { AppLogger } from '../utils/logger';
import type { NodeSelectionService } from './node_selection_service';

const limitMs = 500;
const limitBeforeScanMs = 7_000;

/**
 * Lets a running choice of the fastest node end first. A scan is worth a longer wait: it can't change its node later.
 * Other wallets can, so that the time while the PIN was typed counts too.
 */
export async function awaitPendingAutoPick(
  { pendingAutoPick, pendingAutoPickMs }: Pick<NodeSelectionService, 'pendingAutoPick' | 'pendingAutoPickMs'>,
  { restoreScan = false }: { readonly restoreScan?: boolean } = {},
): Promise<void> {
  const limit = restoreScan ? limitBeforeScanMs : limitMs - pendingAutoPickMs;
  if (pendingAutoPick && limit > 0) {
    await withTimeLimit(pendingAutoPick, limit, () =>
      AppLogger.i('The automatic node pick takes long; going on with the active node.'),
    );
  }
}
