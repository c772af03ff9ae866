/** What `npm run payments` knows beside the chains. */
export const orderKinds = ['swaps', 'private-payments', 'sales', 'mixed-orders'] as const;

export type OrderKind = (typeof orderKinds)[number];
