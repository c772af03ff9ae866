/** MoonPay's test mode, where no money moves, or the real thing. */
export type RampEnvironment = 'sandbox' | 'production';

export const rampEnvironments: Readonly<Record<RampEnvironment, true>> = { sandbox: true, production: true };
