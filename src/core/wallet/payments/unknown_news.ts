import type { PaymentUnderWay } from './payment_under_way';

const weekMs = 7 * 86_400_000;

/** Of a payment that nobody can tell about. After a week its sender has looked for themselves. */
export function unknownNews({ arrivedAs, fate, landedAt, sentAt }: PaymentUnderWay, now: number) {
  const isForgotten = fate === 'open' && now - sentAt >= weekMs;
  const known = landedAt === null ? 'open' : fate;
  return { fate: isForgotten ? 'void' : known, landedAt, arrivedAs } as const;
}
