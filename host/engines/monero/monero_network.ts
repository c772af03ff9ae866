const networks = ['mainnet', 'testnet', 'stagenet'] as const;

export type MoneroNetwork = (typeof networks)[number];

export function moneroNetworkOf(setting: unknown): MoneroNetwork {
  const network = networks.find((known) => known === (setting ?? 'mainnet'));
  if (!network) {
    throw new RangeError(`There is no Monero network "${setting}".`);
  }
  return network;
}
