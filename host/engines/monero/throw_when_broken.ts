/** The library can't go on after such an error, and the engine ends, so that its callers learn of it. */
export function throwWhenBroken(error: unknown): void {
  if (error instanceof WebAssembly.RuntimeError) {
    setImmediate(() => {
      throw error;
    });
  }
}
