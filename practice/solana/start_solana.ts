import { onTestFinished } from 'vitest';
import { startServer } from '../servers/start_server';
import { SolanaChain } from './solana_chain';
import { SolanaNode } from './solana_node';

/** A running chain with a node and Helius, which end with the test. `settings` lead the app to them. */
export async function startSolana() {
  const chain = new SolanaChain();
  chain.start();
  onTestFinished(() => chain.stop());
  const node = await startServer(new SolanaNode(null, chain));
  const helius = await startServer(new SolanaNode(null, chain));
  return { chain, node, helius, settings: { SOL_NODES: node.url, SOLANA_PROXY_URL: helius.url } };
}
