import type { NodeSelectionService } from '#/core/nodes/node_selection_service';
import { AppLogger } from '#/core/utils/logger';
import { withTimeLimit } from '#/toolkit/timers';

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
