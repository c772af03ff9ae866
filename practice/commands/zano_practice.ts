import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { spendKeyIn } from '#/core/address/codecs/practice_zano_address';
import { appFolders } from '#/platform/files/app_path';
import { EngineRefusal } from '../../host/engines/engine_refusal';
import { fundAddress } from '../../host/engines/zano/fund_address';
import { Ledger } from '../../host/engines/zano/ledger';
import { ledgerPath } from '../../host/engines/zano/ledger_path';
import { payAddress } from '../../host/engines/zano/pay_address';
import { readSettings } from '../../host/settings';
import { PracticeNode } from '../zano/practice_node';
import { folderOfWallet } from './folder_of_wallet';
import type { PracticeChain } from './practice_chain';
import { servePracticeNode } from './serve_practice_node';

/** That of a real node. */
const usualPort = 11_211;

/** Over the ledger that the practice engine of the app writes. */
export const zanoPractice: PracticeChain = {
  knows: (address) => spendKeyIn(address) !== null,

  async fund({ address, amount, details: [ticker = 'ZANO'] }) {
    await fundAddress(await folderOf(address), address, amount, ticker);
    return ticker;
  },

  async pay({ address, amount, details: [ticker = 'ZANO', ...words] }) {
    await payAddress(await folderOf(address), { address, amount, ticker, comment: words.join(' ') });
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
      troubles: {
        behind: { means: 'is 1000 blocks behind', changes: { blocksBehind: 1000 } },
        forked: { means: 'follows another chain', changes: { isOnWrongChain: true } },
      },
    });
  },
};

const folderOf = (address: string) =>
  folderOfWallet([address], { path: ledgerPath, open: (path) => new Ledger(path) });

function dataFolder(): string {
  return readSettings(process.env).dataFolder;
}
