import { Value } from '#/toolkit/value';

/** In the chain's own unit, such as satoshis per virtual byte. The fee speeds are the keys: `estimates[speed]`. */
export class FeeRateEstimates extends Value<{ slow: number; normal: number; fast: number }> {}
