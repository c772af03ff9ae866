/** What the swap page shows, as the route's query says it. */
export const swapScreenModes = ['swap', 'buy', 'sell'] as const;

export type SwapScreenMode = (typeof swapScreenModes)[number];

export function swapScreenModeOf(word: string | undefined): SwapScreenMode {
  return swapScreenModes.find((mode) => mode === word) ?? 'swap';
}
