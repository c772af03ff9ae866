import type { RouteLocation } from '#/toolkit/navigation/route_location';
import { CoinType } from '../coins/coin_type';

/** The locations that need more than a fixed text. */
export const AppRoutes = {
  walletsFor: (coin: CoinType): string => `/wallets?coin=${coin.name}`,

  /** "In place": without a transition, over the page that shows. */
  createFor: (coin: CoinType, { inPlace = false } = {}): string =>
    `/onboarding/create?coin=${coin.name}${inPlace ? '&inPlace=1' : ''}`,

  isInPlace: ({ query }: RouteLocation): boolean => query.get('inPlace') === '1',

  restoreFor: (coin: CoinType): string => `/onboarding/restore?coin=${coin.name}`,

  nodePickerFor: (coin: CoinType): string => `/settings/node?coin=${coin.name}`,

  /** The coin that such a location names; Zano without one. */
  coinOf: ({ query }: RouteLocation): CoinType => CoinType.byName(query.get('coin') ?? null) ?? CoinType.zano,

  browserViewFor: (address: string): string => `/browser/view?url=${encodeURIComponent(address)}`,

  transactionDetailFor: (txId: string): string => `/history/tx/${encodeURIComponent(txId)}`,
};
