import { createInterface } from 'node:readline';
import { EngineRefusal } from '../../host/engines/engine_refusal';
import type { LocalServer } from '../servers/local_server';

interface NodeDescription<Node> {
  readonly greeting: string;
  /** The keys of ".env" that lead the app to it. */
  readonly settings: readonly string[];
  /** By the word that a person types: what can be wrong with it beyond what can be wrong with every server. */
  readonly troubles: Readonly<Record<string, Partial<Node>>>;
  /** By the word that a person types: what happens once. Gives the sentence that says so. */
  readonly events?: Readonly<Record<string, () => string | Promise<string>>>;
}

/** Runs the node until the process is ended, and does with it what a person types. */
export async function servePracticeNode<Node extends LocalServer>(
  node: Node,
  port: number,
  { greeting, settings, events = {}, ...description }: NodeDescription<Node>,
): Promise<void> {
  const troubles: Readonly<Record<string, object>> = {
    slow: { delayMs: 3000 },
    silent: { isSilent: true },
    garbage: { sendsGarbage: true },
    ...description.troubles,
  };
  const changed = Object.values(troubles).flatMap((trouble) => Object.keys(trouble));
  const well = Object.fromEntries(changed.map((name) => [name, Reflect.get(node, name)]));
  await start(node, port);
  console.info(`${greeting}
With this in ".env" the app uses it from its next start or reload on:
${settings.map((key) => `  ${key}=${node.url}`).join('\n')}
Type ${Object.keys(troubles).join(', ')} to see what the app makes of such a node. Enter alone mends it, Ctrl-C ends it.`);
  if (Object.keys(events).length > 0) {
    console.info(`Type ${Object.keys(events).join(', ')} to make that happen.`);
  }
  for await (const line of createInterface({ input: process.stdin })) {
    const event = Object.hasOwn(events, line.trim()) ? events[line.trim()] : null;
    if (event) {
      console.info(await event());
      continue;
    }
    const words = line.split(/\s+/).filter((word) => Object.hasOwn(troubles, word));
    Object.assign(node, well, ...words.map((word) => troubles[word]));
    console.info(`The node is ${words.join(' and ') || 'well'}.`);
  }
}

async function start(node: LocalServer, port: number): Promise<void> {
  try {
    await node.start(port);
  } catch (error) {
    const { message } = error as Error;
    throw new EngineRefusal(`The node can't listen on port ${port}: ${message}`);
  }
}
