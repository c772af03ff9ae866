/** Runs what can wait once nothing else is to do; at once in a browser that can't tell. */
export function whenIdle(run: () => void): void {
  if ('requestIdleCallback' in globalThis) {
    requestIdleCallback(run);
  } else {
    run();
  }
}
