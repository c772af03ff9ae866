/** Where the services are asked, by the names of the requests. "*" stands for an id, or for one of several coins. */
const paths: Readonly<Record<string, string>> = {
  currencies: '/currencies',
  providers: '/desktop/swap/providers',
  quotes: '/desktop/swap/quotes',
  create: '/desktop/swap/create',
  status: '/desktop/swap/status',

  'get-possible-swaps': '/get-possible-swaps',
  'get-possible-other-swaps': '/get-possible-other-swaps',
  'request-swap-offer': '/request-swap-offer',
  'request-other-swap-offer': '/request-other-swap-offer',
  'accept-swap-offer': '/accept-swap-offer',

  'bridge/rates': '/tindral-swap/rates',
  'bridge/status': '/tindral-swap/status',
  'bridge/application-data': '/tindral-swap/application-data',
  'bridge/withdrawal-tokens': '/tindral-swap/withdrawal-tokens',
  'bridge/deposit-tokens': '/tindral-swap/deposit-tokens',
  'bridge/fee-estimate': '/tindral-swap/fee-estimate',
  'bridge/wallet-query-address': '/tindral-swap/wallet-query-address',
  'bridge/initiate-swap-route': '/tindral-swap/initiate-swap-route',
  'bridge/swap-route': '/tindral-swap/swap-route/*',
  'bridge/swap-session': '/tindral-swap/swap-session/*',
  'bridge/zano-side-uuid': '/tindral-swap/zano-side-uuid/*',
  'bridge/deposit-address': '/tindral-swap/*/deposit-address',
  'bridge/deposit': '/tindral-swap/*/deposit/*',

  'partner/health': '/partner/health',
  'partner/users': '/partner/users',
  'partner/user': '/partner/users/*',
  'partner/expect-deposit': '/partner/users/*/expect-deposit',

  'ramp/config': '/ramp/moonpay/config',
  'ramp/url': '/ramp/moonpay/url',
  'ramp/order': '/ramp/moonpay/orders/*',
};

/**
 * Split once, as every lookup compares segment by segment. The leading slash gives an empty first
 * part here and in the asked path alike, so the counts agree.
 */
const named = Object.entries(paths).map(([name, path]) => ({ name, parts: path.split('/') }));

/** Null: nobody is asked there. */
export function requestAt(path: string): string | null {
  // A slash at the end adds an empty part, so "/currencies/" finds nothing.
  const parts = path.split('/');
  // The first match wins, so the order of `paths` matters:
  // "/tindral-swap/swap-route/deposit-address" fits two entries and is taken as
  // "bridge/swap-route". A "*" stands for exactly one segment that isn't empty: "/partner/users/7"
  // is "partner/user", and "/partner/users/" is nothing.
  const found = named.find(
    (known) =>
      known.parts.length === parts.length &&
      known.parts.every((part, index) => (part === '*' ? parts[index] !== '' : part === parts[index])),
  );
  // On null `SwapServer` takes the path itself as the name of the request.
  return found?.name ?? null;
}
