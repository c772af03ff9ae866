/** What the user does with money: they pay it for coins, or get it for them. */
export type RampFlow = 'buy' | 'sell';

export const rampFlows: Readonly<Record<RampFlow, true>> = { buy: true, sell: true };
