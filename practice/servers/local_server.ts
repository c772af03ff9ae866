import type { Server } from 'node:net';
import type { Writable } from 'node:stream';
import { setTimeout as wait } from 'node:timers/promises';
import type { IssuedCertificate } from '../../host/testing/certificate_authority';
import { type Listening, listening } from '../../host/testing/listening';

const dripMs = 200;

/**
 * A server of the outside world, played on this machine. What is wrong with it can change while it runs:
 *
 *     const node = await startServer(new EthereumNode());
 *     node.delayMs = 300; // slow
 *     node.isSilent = true; // takes requests and never answers
 *     node.sendsGarbage = true;
 *     node.isEndless = true; // sends a byte now and then, and never comes to an end
 *     node.isLimited = true; // grudges its service, as public ones do
 *     await node.stop(); // dead, until `start` brings it back at the same address
 *
 * Those that stand for a chain's node have the switches of `ChainNode` as well.
 */
export abstract class LocalServer {
  delayMs = 0;
  isSilent = false;
  sendsGarbage = false;
  isEndless = false;
  isLimited = false;
  /** What it was asked, in order: methods by their name, the rest by path and query. */
  readonly requests: string[] = [];

  protected abstract readonly plainScheme: string;
  protected abstract readonly secureScheme: string;
  protected readonly loopback: '127.0.0.1' | '::1' = '127.0.0.1';
  #listening: Listening | null = null;
  #port = 0;

  /** With a certificate it speaks TLS. */
  constructor(protected readonly certificate: IssuedCertificate | null = null) {}

  /** "127.0.0.1:" and the port, or "[::1]:". */
  get address(): string {
    return `${this.loopback === '::1' ? '[::1]' : this.loopback}:${this.#port}`;
  }

  get url(): string {
    return `${this.certificate ? this.secureScheme : this.plainScheme}://${this.address}`;
  }

  /** On any free port, the first time. */
  async start(port = this.#port): Promise<void> {
    this.#listening = await listening(this.createServer(), port, this.loopback);
    this.#port = this.#listening.port;
  }

  /** Drops its connections and refuses new ones. */
  async stop(): Promise<void> {
    await this.#listening?.close();
    this.#listening = null;
  }

  protected abstract createServer(): Server;

  /** The text that goes out in place of a right answer. What was asked for has been done by then. */
  protected async reply(answer: string): Promise<string> {
    await wait(this.delayMs, null, { ref: false });
    if (this.isSilent) {
      await new Promise(() => {});
    }
    return this.sendsGarbage ? '<html>not what you asked for</html>' : answer;
  }
}

/** Writes until the client has had enough. */
export async function drip(client: Writable): Promise<void> {
  while (client.writable) {
    client.write(' ');
    await wait(dripMs, null, { ref: false });
  }
}

export interface ChainNode extends LocalServer {
  /** In the units that the chain's nodes count in. Lower it, and the node is behind. */
  height: number;
  isOnWrongChain: boolean;
}
