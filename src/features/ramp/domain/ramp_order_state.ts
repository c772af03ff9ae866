/** How far an order is. Stored orders have these words. */
export const rampOrderStates = [
  'awaitingPayment',
  'awaitingDeposit',
  'processing',
  'completed',
  'failed',
  'requoteRequired',
] as const;

export type RampOrderState = (typeof rampOrderStates)[number];

export const RampOrderState = {
  /** Null for any other word, also for one in another case. */
  fromWire: (word: unknown): RampOrderState | null => rampOrderStates.find((state) => state === word) ?? null,
} as const;
