/** Ends early when the engine is reset. */
export function waitOrReset(milliseconds: number, reset: AbortSignal): Promise<void> {
  return new Promise((resolve) => {
    const end = () => {
      clearTimeout(timer);
      reset.removeEventListener('abort', end);
      resolve();
    };
    const timer = setTimeout(end, reset.aborted ? 0 : milliseconds);
    reset.addEventListener('abort', end);
  });
}
