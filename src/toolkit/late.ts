/**
 * A step whose code is loaded when it runs. What the start, a lock or a change of the profile asks of a feature costs the
 * first screen this line then, and not the feature's code and texts:
 *
 *     startUpSteps: [late(() => import('./features/swap/finish_swaps'))],
 *
 * The step is the file's default export.
 */
export function late<Args extends readonly unknown[], T>(
  load: () => Promise<{ readonly default: (...args: Args) => Promise<T> }>,
): (...args: Args) => Promise<T> {
  return async (...args) => (await load()).default(...args);
}
