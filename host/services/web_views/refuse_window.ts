import { setTimeout as wait } from 'node:timers/promises';
import type { PageTarget } from './web_browser';

/** A page may leave a new window blank first, and lead it on when its server has answered. */
const windowLimitMs = 10_000;

/**
 * Finds out where the new window was to lead, if that `isWanted`, and loads nothing there. Empty: a form was to be sent there,
 * which an address alone doesn't do. The window comes paused, and closed while it is paused it would hang its opener; so close
 * it only afterwards.
 */
export async function refuseWindow({ session }: PageTarget, isWanted: boolean): Promise<string | null> {
  const asked = new Promise<string>((resolve) => {
    session.on('Fetch.requestPaused', ({ requestId, resourceType, request }) => {
      session.call('Fetch.failRequest', { requestId, errorReason: 'Aborted' }).catch(() => {});
      if (resourceType === 'Document') {
        resolve(request.method === 'GET' ? request.url : '');
      }
    });
  });
  try {
    await Promise.all([session.call('Fetch.enable'), session.call('Runtime.runIfWaitingForDebugger')]);
    return isWanted ? await Promise.race([asked, wait(windowLimitMs, null, { ref: false })]) : null;
  } catch {
    return null; // The page closed it itself.
  }
}
