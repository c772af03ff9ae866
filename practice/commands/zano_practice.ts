import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { spendKeyIn } from '#/core/address/codecs/practice_zano_address';
import { appFolders } from '#/platform/files/app_path';
import { EngineRefusal } from '../../host/engines/engine_refusal';
import { fundAddress } from '../../host/engines/zano/fund_address';
import { payAddress } from '../../host/engines/zano/pay_address';
import { readSettings } from '../../host/settings';
import { PracticeNode } from '../zano/practice_node';
import type { PracticeChain } from './practice_chain';
import { servePracticeNode } from './serve_practice_node';

/** That of a real node. */
const usualPort = 11_211;

/** Over the ledger that the practice engine of the app writes. */
export const zanoPractice: PracticeChain = {
  knows: (address) => spendKeyIn(address) !== null,

  async fund({ address, amount, details: [ticker = 'ZANO'] }) {
    await fundAddress(dataFolder(), address, amount, ticker);
    return ticker;
  },

  async pay({ address, amount, details: [ticker = 'ZANO', ...words] }) {
    await payAddress(dataFolder(), { address, amount, ticker, comment: words.join(' ') });
    return ticker;
  },

  async serve(port = usualPort) {
    if (!existsSync(join(dataFolder(), appFolders.applicationSupport))) {
      throw new EngineRefusal('There is no practice ledger yet. Start the app once, then its node.');
    }
    const node = new PracticeNode();
    node.follow(dataFolder());
    await servePracticeNode(node, port, {
      greeting: 'A Zano node that knows the practice wallets listens.',
      settings: ['ZANO_NODES'],
      troubles: { behind: { blocksBehind: 1000 }, forked: { isOnWrongChain: true } },
    });
  },
};

function dataFolder(): string {
  return readSettings(process.env).dataFolder;
}
