import { fundAddress } from '../../host/engines/zano/fund_address';
import { startServer } from '../../practice/servers/start_server';
import { PracticeNode } from '../../practice/zano/practice_node';
import type { App } from './app';
import { readyPin } from './ready_folder';
import { startApp } from './start_app';

/** An open Zano wallet with 5 ZANO, and a node that knows its ledger. */
export async function startFundedZano(): Promise<{ app: App; address: string }> {
  const node = await startServer(new PracticeNode());
  const settings = { ZANO_NODES: node.url, ZANO_API_URL: node.url };
  const app = await startApp({ wallets: ['zano'], settings, width: 360 });
  node.follow(app.dataFolder);
  await app.enterPin(readyPin);
  await app.putAwayPayments();
  const address = await app.addressOf('Zano');
  await fundAddress(app.dataFolder, address, '5', 'ZANO');
  await app.shows('home_assets', '5 ZANO', 20_000);
  return { app, address };
}
