/*
 * Starts a node over the ledger in a data folder, then reads standard input line by line and
 * changes how the node behaves while it runs. It refuses to start if the application's folder is
 * absent or the port can't be listened on.
 */
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { appFolders } from '#/platform/files/app_path';
import { PracticeNode } from '../../../e2e/servers/practice_node';
import { EngineRefusal } from './engine_refusal';

/** That of a real node. */
const usualPort = 11_211;

/**
 * Doubles as the reset: whatever a trouble changes needs its normal value here, or it would
 * outlast the next line.
 */
const well = { delayMs: 0, isSilent: false, sendsGarbage: false, blocksBehind: 0, isOnWrongChain: false };

/** What a person can type to see the app with such a node. */
const troubles: Readonly<Record<string, Partial<typeof well>>> = {
  slow: { delayMs: 3000 },
  silent: { isSilent: true },
  garbage: { sendsGarbage: true },
  behind: { blocksBehind: 1000 },
  forked: { isOnWrongChain: true },
};

/** Runs a node over the practice ledger until the process is ended. */
export async function servePracticeNode(dataFolder: string, port = `${usualPort}`): Promise<void> {
  if (!existsSync(join(dataFolder, appFolders.applicationSupport))) {
    throw new EngineRefusal('There is no practice ledger yet. Start the app once, then its node.');
  }
  const node = new PracticeNode();
  node.follow(dataFolder);
  await start(node, port);
  console.info(`A Zano node that knows the practice wallets listens. With this line in ".env" the app uses it from its next
start or reload on:
  ZANO_NODES=${node.url}
Type ${Object.keys(troubles).join(', ')} to see what the app makes of such a node. Enter alone mends it, Ctrl-C ends it.`);
  for await (const line of createInterface({ input: process.stdin })) {
    // Unknown words are dropped without a message. `Object.hasOwn` also keeps out inherited names
    // such as "toString".
    const words = line.split(/\s+/).filter((word) => Object.hasOwn(troubles, word));
    // `well` goes first, so each line replaces the troubles before it. "slow behind" gives 3000 ms
    // and 1000 blocks at once, and an empty line leaves only the normal values.
    Object.assign(node, well, ...words.map((word) => troubles[word]));
    console.info(`The node is ${words.join(' and ') || 'well'}.`);
  }
}

async function start(node: PracticeNode, port: string): Promise<void> {
  try {
    await node.start(Number(port));
  } catch (error) {
    const { message } = error as Error;
    throw new EngineRefusal(`The node can't listen on port ${port}: ${message}`);
  }
}
