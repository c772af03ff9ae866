/** A service behind the proxy. */
export interface SwapProviderRow {
  readonly id: string;
  readonly name: string;
  /** What it keeps of each swap, in basis points. */
  readonly feeBps: number;
  readonly rateTypes: readonly ('fixed' | 'float')[];
  /** In dollars. */
  readonly least: number;
  readonly most: number;
  readonly etaMinutes: number;
  readonly needsRefundAddress: boolean;
  /** All its customers deposit at one address, and a memo tells them apart. */
  readonly asksForMemo: boolean;
  /** It can put a memo on a payout. */
  readonly sendsMemo: boolean;
}

/** The cheapest first. */
export const swapProviders: readonly SwapProviderRow[] = [
  {
    id: 'practice-thrifty',
    name: 'Thrifty (practice)',
    feeBps: 40,
    rateTypes: ['float'],
    least: 20,
    most: 20_000,
    etaMinutes: 25,
    needsRefundAddress: false,
    asksForMemo: false,
    sendsMemo: false,
  },
  {
    id: 'practice-steady',
    name: 'Steady (practice)',
    feeBps: 90,
    rateTypes: ['fixed', 'float'],
    least: 10,
    most: 100_000,
    etaMinutes: 12,
    needsRefundAddress: true,
    asksForMemo: false,
    sendsMemo: true,
  },
  {
    id: 'practice-hurried',
    name: 'Hurried (practice)',
    feeBps: 200,
    rateTypes: ['fixed'],
    least: 2,
    most: 5_000,
    etaMinutes: 4,
    needsRefundAddress: false,
    asksForMemo: true,
    sendsMemo: true,
  },
];
