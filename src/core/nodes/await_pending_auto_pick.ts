import { withTimeLimit } from '#/toolkit/timers';
import { AppLogger } from '../utils/logger';
import type { NodeSelectionService } from './node_selection_service';

const limitMs = 500;
const limitBeforeScanMs = 7_000;

/** Lets a running choice of the fastest node end first. A scan is worth a longer wait: it can't change its node later. */
export async function awaitPendingAutoPick(
  { pendingAutoPick }: Pick<NodeSelectionService, 'pendingAutoPick'>,
  { restoreScan = false }: { readonly restoreScan?: boolean } = {},
): Promise<void> {
  const limit = restoreScan ? limitBeforeScanMs : limitMs;
  if (pendingAutoPick) {
    await withTimeLimit(pendingAutoPick, limit, () =>
      AppLogger.i(`The automatic node pick takes more than ${limit} ms; going on with the active node.`),
    );
  }
}
