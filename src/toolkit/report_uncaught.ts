/**
 * For an error that no caller can catch: hands it to the page's "error" event (in Node to the process's
 * "uncaughtException"), as if nobody stood in between, and lets the caller go on.
 */
export function reportUncaught(error: unknown): void {
  if (typeof globalThis.reportError === 'function') {
    globalThis.reportError(error);
  } else {
    queueMicrotask(() => {
      throw error;
    });
  }
}
