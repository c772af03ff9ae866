import type { HttpServer } from '../../practice/servers/http_server';
import type { WalletChain } from './wallet_chain';

interface AccountChain extends Pick<WalletChain, 'coin' | 'payee' | 'looksForLost'> {
  readonly chain: {
    pay(address: string, amount: bigint): unknown;
    mine(): unknown;
    balanceOf(address: string): bigint | Promise<bigint>;
  };
  readonly node: HttpServer;
  /** What hands the node a payment, and all else by which it would tell of one, as in its `requests`. */
  readonly tellers: readonly string[];
}

/** A chain that knows by itself what each address has. */
export function accountChain({ chain, node, tellers, ...rest }: AccountChain): WalletChain {
  return {
    ...rest,
    async fund(address, amount) {
      await chain.pay(address, amount);
      await chain.mine();
    },
    mine: () => chain.mine(),
    received: () => chain.balanceOf(rest.payee),
    held: (address) => chain.balanceOf(address),
    loseAnswers() {
      node.faults = Object.fromEntries(tellers.map((name) => [name, { losesAnswer: true }]));
    },
    findAnswers() {
      node.faults = {};
    },
  };
}
