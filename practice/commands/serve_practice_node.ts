import { createInterface } from 'node:readline';
import { EngineRefusal } from '../../host/engines/engine_refusal';
import type { LocalServer } from '../servers/local_server';

interface NodeTrouble<Node> {
  /** Ends a sentence that begins with "The node". */
  readonly means: string;
  readonly changes: Partial<Node>;
}

interface NodeEvent {
  /** What happens, in a few words. */
  readonly means: string;
  /** Gives the sentence that says what became of it. */
  readonly run: () => string | Promise<string>;
}

interface NodeDescription<Node> {
  readonly greeting: string;
  /** The keys of ".env" that lead the app to it, or all lines that have to stand there once it listens. */
  readonly settings: readonly string[] | (() => Readonly<Record<string, string>>);
  /** By the word that a person types: what can be wrong with it beyond what can be wrong with every server. */
  readonly troubles: Readonly<Record<string, NodeTrouble<Node>>>;
  /** By the word that a person types: what happens once. */
  readonly events?: Readonly<Record<string, NodeEvent>>;
}

const usualTroubles: Readonly<Record<string, NodeTrouble<LocalServer>>> = {
  slow: { means: 'answers after 3 seconds', changes: { delayMs: 3000 } },
  silent: { means: 'takes all requests and never answers', changes: { isSilent: true } },
  garbage: { means: 'answers with something else than was asked', changes: { sendsGarbage: true } },
  endless: { means: 'never comes to the end of an answer', changes: { isEndless: true } },
  limited: { means: 'refuses whoever asks much at once', changes: { isLimited: true } },
};

/** Runs the node until the process is ended, and does with it what a person types. */
export async function servePracticeNode<Node extends LocalServer>(
  node: Node,
  port: number,
  { greeting, settings, events = {}, ...description }: NodeDescription<Node>,
): Promise<void> {
  const troubles: Readonly<Record<string, NodeTrouble<object>>> = {
    ...usualTroubles,
    ...description.troubles,
  };
  const changed = Object.values(troubles).flatMap(({ changes }) => Object.keys(changes));
  const well = Object.fromEntries(changed.map((name) => [name, Reflect.get(node, name)]));
  await start(node, port);
  const lines =
    typeof settings === 'function' ? settings() : Object.fromEntries(settings.map((key) => [key, node.url]));
  console.info(`${greeting}
With this in ".env" the app uses it from its next start or reload on:
${Object.entries(lines)
  .map(([key, value]) => `  ${key}=${value}`)
  .join('\n')}
Type one of these words, or several, to see what the app makes of a node that
${listOf(troubles)}
Enter alone mends it, Ctrl-C ends it.`);
  if (Object.keys(events).length > 0) {
    console.info(`These make something happen once:\n${listOf(events)}`);
  }
  for await (const line of createInterface({ input: process.stdin })) {
    const words = line.split(/\s+/).filter((word) => word !== '');
    const [first = ''] = words;
    const unknown = words.filter((word) => !Object.hasOwn(troubles, word));
    if (words.length === 1 && Object.hasOwn(events, first)) {
      console.info(await events[first]?.run());
    } else if (unknown.length > 0) {
      console.info(`The node stays as it is: it doesn't know "${unknown.join(' ')}". Its words are
${listOf({ ...troubles, ...events })}`);
    } else {
      Object.assign(node, well, ...words.map((word) => troubles[word]?.changes));
      console.info(`The node ${words.map((word) => troubles[word]?.means).join(', and ') || 'is well'}.`);
    }
  }
}

function listOf(words: Readonly<Record<string, { readonly means: string }>>): string {
  return Object.entries(words)
    .map(([word, { means }]) => `  ${word.padEnd(12)}${means}`)
    .join('\n');
}

async function start(node: LocalServer, port: number): Promise<void> {
  try {
    await node.start(port);
  } catch (error) {
    const { message } = error as Error;
    throw new EngineRefusal(`The node can't listen on port ${port}: ${message}`);
  }
}
