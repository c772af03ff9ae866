/*
 * Carries out practice commands for Zano against the ledger that the settings lead to. Funding and
 * paying first find the folder of the wallet that owns the address, then pass that folder to the
 * engine's helpers and answer with the ticker and transaction id. Listing payments and serving a
 * node start from the data folder instead, which is read from the environment at each call.
 * Serving also demands that this folder has been set up before.
 */
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { readPracticeAddress } from '#/core/address/codecs/practice_zano_address';
import { appFolders } from '#/platform/files/app_path';
import { EngineRefusal } from '../../host/engines/engine_refusal';
import { fundAddress } from '../../host/engines/zano/fund_address';
import { Ledger } from '../../host/engines/zano/ledger';
import { ledgerPath } from '../../host/engines/zano/ledger_path';
import { payAddress } from '../../host/engines/zano/pay_address';
import { readSettings } from '../../host/settings';
import { createAppPaths } from '../../host/storage/app_paths';
import { PracticeNode } from '../zano/practice_node';
import { ZanoPayer } from '../zano/zano_payer';
import { folderOfWallet } from './folder_of_wallet';
import type { PracticeChain } from './practice_chain';
import { servePracticeNode } from './serve_practice_node';

/** That of a real node. */
const usualPort = 11_211;

/** Over the ledger that the practice engine of the app writes. */
export const zanoPractice: PracticeChain = {
  knows: (address) => readPracticeAddress(address) !== null,

  async fund({ address, amount, details: [ticker = 'ZANO'] }) {
    return { ticker, txId: await fundAddress(await folderOf(address), address, amount, ticker) };
  },

  // The first detail is the ticker and the rest is the comment: `ZANO for lunch` gives ticker
  // "ZANO" and comment "for lunch". A comment therefore needs a ticker before it, and without
  // further words it is an empty string.
  async pay({ address, amount, details: [ticker = 'ZANO', ...words] }) {
    const payment = { address, amount, ticker, comment: words.join(' ') };
    return { ticker, txId: await payAddress(await folderOf(address), payment) };
  },

  received: (address) => new ZanoPayer(practiceLedger()).received(address),

  async serve(port = usualPort) {
    const node = new PracticeNode();
    // Comes before the port is opened: if the folder isn't there yet, `folderWithLedgers` throws
    // and nothing starts to listen.
    node.follow(folderWithLedgers());
    await servePracticeNode(node, port, {
      greeting: 'A Zano node that knows the practice wallets listens.',
      settings: ['ZANO_NODES', 'ZANO_API_URL'],
      troubles: {
        behind: { means: 'is 1000 blocks behind', changes: { blocksBehind: 1000 } },
        forked: { means: 'follows another chain', changes: { isOnWrongChain: true } },
      },
    });
  },
};

/**
 * Searches by the address that the codec takes out of the text, which needn't be the text as
 * typed. Text that the codec can't read is searched for unchanged.
 */
const folderOf = (text: string) =>
  folderOfWallet([readPracticeAddress(text)?.address ?? text], {
    path: ledgerPath,
    open: (path) => new Ledger(path),
  });

function practiceLedger(): Ledger {
  return new Ledger(createAppPaths(dataFolder()).resolve(ledgerPath));
}

/** The app's own, once it was started. */
export function folderWithLedgers(): string {
  const folder = dataFolder();
  if (!existsSync(join(folder, appFolders.applicationSupport))) {
    throw new EngineRefusal('There is no practice ledger yet. Start the app once, then this.');
  }
  return folder;
}

function dataFolder(): string {
  return readSettings(process.env).dataFolder;
}
