import type { DevToolsSession, DevToolsValues } from '../../browser/devtools_pipe';
import { ownWorldName } from './page_scripts';

/** In characters. The wallet has to read it. */
const longestAnswer = 1_000_000;

/** What a document's own world has to say: its kind and the values that belong to it. */
export type PageMessage = readonly [kind: string, ...values: unknown[]];

interface RemoteObject {
  readonly objectId: string;
  readonly value?: unknown;
}

/**
 * One document of a page. Everything goes by handles that end with it, so nothing that is meant for one site reaches the
 * next, whenever a page leaves.
 */
export class WebDocument {
  readonly #session: DevToolsSession;
  readonly #ownWorld: string;
  #pageWorld: Promise<string> | null = null;

  private constructor(
    session: DevToolsSession,
    ownWorld: string,
    readonly origin: string | null,
    readonly isMainFrame: boolean,
  ) {
    this.#session = session;
    this.#ownWorld = ownWorld;
  }

  /** The one that a frame shows now. */
  static async in(session: DevToolsSession, frameId: string): Promise<WebDocument> {
    const { executionContextId: contextId } = await session.call('Page.createIsolatedWorld', {
      frameId,
      worldName: ownWorldName,
    });
    const found = await session.call('Runtime.evaluate', { contextId, expression: ownWorldName });
    const { objectId } = found.result as RemoteObject;
    const facts = await call(session, objectId, '(world) => world.attend()');
    const { origin, isMainFrame } = facts as { origin: string; isMainFrame: boolean };
    return new WebDocument(session, objectId, origin === 'null' ? null : origin, isMainFrame);
  }

  /** Waits until there are some. Rejects when the document has ended. */
  async nextMessages(): Promise<readonly PageMessage[]> {
    return (await call(this.#session, this.#ownWorld, '(world) => world.next()')) as PageMessage[];
  }

  /** Resolves when the page has taken it. Does nothing when the document has ended. */
  async tell(
    method:
      | 'answer'
      | 'beginAnew'
      | 'capture'
      | 'choose'
      | 'fill'
      | 'leaveFullScreen'
      | 'leaveReloads'
      | 'letGo'
      | 'paste',
    ...values: readonly unknown[]
  ): Promise<void> {
    const script = `(world, ...values) => world.${method}(...values)`;
    await call(this.#session, this.#ownWorld, script, values).catch(() => {});
  }

  /** The value of an expression among the page's own scripts. */
  async evaluate(script: string): Promise<unknown> {
    this.#pageWorld ??= this.#findPageWorld();
    const value = await call(this.#session, await this.#pageWorld, `async () => (${script}\n)`);
    if ((JSON.stringify(value)?.length ?? 0) > longestAnswer) {
      throw new Error('The page answers more than anybody asked for.');
    }
    return value;
  }

  async #findPageWorld(): Promise<string> {
    const own = await this.#session.call('Runtime.callFunctionOn', {
      objectId: this.#ownWorld,
      functionDeclaration: '() => document',
    });
    const { objectId } = own.result as RemoteObject;
    const { node } = await this.#session.call('DOM.describeNode', { objectId });
    const { backendNodeId } = node as { backendNodeId: number };
    const { object } = await this.#session.call('DOM.resolveNode', { backendNodeId });
    return (object as RemoteObject).objectId;
  }
}

/** Calls a function with the object and the values. */
async function call(
  session: DevToolsSession,
  objectId: string,
  script: string,
  values: readonly unknown[] = [],
): Promise<unknown> {
  const { result, exceptionDetails } = (await session.call('Runtime.callFunctionOn', {
    objectId,
    functionDeclaration: script,
    arguments: [{ objectId }, ...values.map((value) => ({ value }))],
    awaitPromise: true,
    returnByValue: true,
  })) as { result: RemoteObject; exceptionDetails?: DevToolsValues };
  if (exceptionDetails) {
    throw new Error('The script failed in the page.');
  }
  return result.value;
}
