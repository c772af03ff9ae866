import type { WalletChain } from './wallet_chain';

interface Payment {
  readonly amount: bigint;
  readonly fee: bigint;
}

interface CoinChain extends Omit<WalletChain, 'received' | 'held'> {
  /** What the payee got. */
  payments(): readonly Payment[] | Promise<readonly Payment[]>;
}

/** A chain on which nobody but the wallet itself sees what it has: its change lies where nobody is told. */
export function coinChain({ fund, payments, ...rest }: CoinChain): WalletChain {
  let funds = 0n;
  return {
    ...rest,
    async fund(address, amount) {
      await fund(address, amount);
      funds += amount;
    },
    received: async () => (await payments()).reduce((sum, { amount }) => sum + amount, 0n),
    held: async () => (await payments()).reduce((left, { amount, fee }) => left - amount - fee, funds),
  };
}
