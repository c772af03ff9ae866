/*
 * Turns the words of the command line into one action: a payment on a running practice node, a
 * node or service that runs on, or the next epoch. Chains and services sit in tables of loaders,
 * so a module is imported only once its word is used. Whatever doesn't fit a form ends in the
 * usage text, thrown as an EngineRefusal.
 */
import { EngineRefusal } from '../../host/engines/engine_refusal';
import type { PracticeChain } from './practice_chain';
import { practiceChains } from './practice_chains';

const names = Object.keys(practiceChains).join(', ');

/** What else runs until the process ends, by the word that starts it. */
const services: Readonly<Record<string, () => Promise<(port?: number) => Promise<void>>>> = {
  notes: async () => (await import('./notes_practice')).serveNotes,
  swaps: async () => (await import('./swaps_practice')).serveSwaps,
  site: async () => (await import('./site_practice')).servePages,
};

const usage = `This puts practice coins, which are worth nothing, into a wallet of this computer:
  npm run practice -- fund <address> <amount> [<ticker>]
This pays the wallet as a stranger would, and the next blocks confirm the payment:
  npm run practice -- pay <address> <amount> [<ticker>] [<comment>]
This ends an epoch on the practice node of Solana, so that stakes come to their next step:
  npm run practice -- epoch
This is a node for the app, on one of the chains ${names}:
  npm run practice -- node [<chain>] [<port>]
This is a server for the notes that holders of one Zano wallet share:
  npm run practice -- notes [<port>]
These are the services behind swaps, which see deposits on the practice chains and pay out there:
  npm run practice -- swaps [<port>]
These are web pages of strangers, a friendly one and a hostile one:
  npm run practice -- site [<port>]`;

// One question that no server here can answer ends none of them.
process.on('unhandledRejection', (error) => console.error(error));

// The function run is hoisted, but the constants it reads are not, so they have to stand above
// this line.
try {
  await run(process.argv.slice(2));
} catch (error) {
  // A refusal holds words for the person, so its message is enough; other errors are shown whole,
  // with their stack.
  console.error(error instanceof EngineRefusal ? error.message : error);
  process.exitCode = 1;
}

async function run([command = '', first = '', second = '', ...details]: string[]): Promise<void> {
  if (command === 'node') {
    // The chain may be left out: "node 21020" means Zano on port 21020, "node tron 21020" means
    // Tron, and "node" alone means Zano on its usual port.
    const [name, port] = /^\d*$/.test(first) ? ['zano', first] : [first, second];
    // A plain lookup would also find inherited names such as "constructor".
    const load = Object.hasOwn(practiceChains, name) ? practiceChains[name] : null;
    if (!load || !/^\d*$/.test(port)) {
      throw new EngineRefusal(usage);
    }
    await (await load()).serve(portIn(port));
  } else if ((command === 'fund' || command === 'pay') && first !== '' && second !== '') {
    const chain = await chainOf(first);
    const { ticker } = await chain[command]({ address: first, amount: second, details });
    const where = command === 'fund' ? 'in the wallet' : 'on their way to the wallet';
    console.info(`${second} ${ticker} are ${where}, for practice only.`);
  } else if (Object.hasOwn(services, command) && /^\d*$/.test(first)) {
    const serve = await services[command]?.();
    await serve?.(portIn(first));
  } else if (command === 'epoch' && first === '') {
    const { endPracticeEpoch } = await import('./solana_practice');
    await endPracticeEpoch();
    console.info('The next epoch has begun. Pull the page with your stakes down to see it.');
  } else {
    throw new EngineRefusal(usage);
  }
}

/**
 * No text has to become undefined, so that the default port of serve applies; Number('') would
 * give 0.
 */
function portIn(text: string): number | undefined {
  return text === '' ? undefined : Number(text);
}

/**
 * Tries the chains in the order of their table and stops at the first that knows the address, so
 * the modules after it are not loaded.
 */
async function chainOf(address: string): Promise<PracticeChain> {
  for (const load of Object.values(practiceChains)) {
    const chain = await load();
    if (chain.knows(address)) {
      return chain;
    }
  }
  throw new EngineRefusal(`"${address}" is not the address of a practice wallet. The chains are ${names}.`);
}
