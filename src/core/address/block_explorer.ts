import { explorerHosts } from '#/config/deployment';
import { Env } from '#/config/env';
import { Value } from '#/toolkit/value';
import type { CoinName, CoinType } from '../coins/coin_type';

const txPaths: Record<CoinName, string> = {
  zano: '/transaction/{tx}',
  monero: '/tx/{tx}',
  bitcoin: '/tx/{tx}',
  ethereum: '/tx/{tx}',
  zcash: '/transactions/{tx}',
  tron: '/#/transaction/{tx}',
  bitcoinCash: '/bitcoin-cash/transaction/{tx}',
  solana: '/tx/{tx}',
};

export class BlockExplorer extends Value<{
  /** As the user is told it. */
  readonly host: string;
  /** Contains "{tx}" once. */
  readonly txUrlTemplate: string;
}> {
  /** False until a setting names one: the host is a placeholder, and every link to it is dead. */
  get exists(): boolean {
    return !this.host.endsWith('.invalid');
  }

  txUri(hash: string): string {
    // A function, because "$&" and its like mean something in a replacement text.
    return new URL(this.txUrlTemplate.replace('{tx}', () => hash)).href;
  }
}

export function explorer(coin: CoinType): BlockExplorer {
  const host = Env.optional(`${coin.ticker}_EXPLORER_HOST`, explorerHosts[coin.name]);
  return new BlockExplorer({ host, txUrlTemplate: `https://${host}${txPaths[coin.name]}` });
}
