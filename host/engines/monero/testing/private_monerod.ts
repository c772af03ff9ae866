import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { listening } from '../../../testing/listening';

const startLimitMs = 30_000;

/** A real `monerod` with a chain of its own, on which blocks cost nothing. Its network is "testnet". */
export class PrivateMonerod {
  readonly #process: ChildProcess;
  /** Null: it is kept. */
  readonly #temporaryFolder: string | null;
  /** "host:port". */
  readonly address: string;

  private constructor(process: ChildProcess, temporaryFolder: string | null, address: string) {
    this.#process = process;
    this.#temporaryFolder = temporaryFolder;
    this.address = address;
  }

  /** The chain goes with the daemon, unless it lies in a folder that is given. */
  static async start(keptFolder: string | null = null): Promise<PrivateMonerod> {
    const dataFolder = keptFolder ?? (await mkdtemp(join(tmpdir(), 'monerod-')));
    const [rpcPort, peerPort] = [await freePort(), await freePort()];
    const options = {
      'data-dir': dataFolder,
      'fixed-difficulty': 1,
      'rpc-bind-port': rpcPort,
      'p2p-bind-port': peerPort,
      'check-updates': 'disabled',
      'db-sync-mode': 'fastest:async:1000000',
    };
    const child = spawn(
      'monerod',
      [
        ...['--testnet', '--offline', '--non-interactive', '--no-zmq', '--disable-dns-checkpoints'],
        ...Object.entries(options).map(([name, value]) => `--${name}=${value}`),
      ],
      { stdio: 'ignore' },
    );
    await once(child, 'spawn');
    const daemon = new PrivateMonerod(child, keptFolder ? null : dataFolder, `127.0.0.1:${rpcPort}`);
    const limit = Date.now() + startLimitMs;
    while (!(await daemon.height().catch(() => null))) {
      if (child.exitCode !== null || Date.now() > limit) {
        await daemon.stop();
        throw new Error('monerod does not start.');
      }
      await wait(100);
    }
    return daemon;
  }

  async height(): Promise<number> {
    const { count } = (await this.call('get_block_count')) as { count: number };
    return count;
  }

  /** Blocks whose reward goes to the address. The other daemons get them too. */
  async mine(count: number, address: string, others: readonly PrivateMonerod[] = []): Promise<void> {
    for (let mined = 0; mined < count; mined += 1) {
      const template = await this.call('get_block_template', { wallet_address: address, reserve_size: 0 });
      const { blocktemplate_blob: block } = template as { blocktemplate_blob: string };
      await Promise.all([this, ...others].map((daemon) => daemon.call('submit_block', [block])));
    }
  }

  call(method: string, params: unknown = {}): Promise<unknown> {
    return callRpc(this.address, method, params);
  }

  /** A chain that is not kept ends as when its machine fails. */
  async stop(): Promise<void> {
    if (this.#process.exitCode === null && this.#process.signalCode === null) {
      this.#process.kill(this.#temporaryFolder ? 'SIGKILL' : 'SIGTERM');
      await once(this.#process, 'exit');
    }
    if (this.#temporaryFolder) {
      await rm(this.#temporaryFolder, { recursive: true, force: true });
    }
  }
}

/** Asks one of Monero's own programs. */
export async function callRpc(address: string, method: string, params: unknown): Promise<unknown> {
  const response = await fetch(`http://${address}/json_rpc`, {
    method: 'POST',
    body: JSON.stringify({ jsonrpc: '2.0', id: '0', method, params }),
  });
  const { result, error } = (await response.json()) as { result: unknown; error?: { message: string } };
  if (error) {
    throw new Error(`${method}: ${error.message}`);
  }
  return result;
}

export async function freePort(): Promise<number> {
  const { port, close } = await listening(createServer());
  await close();
  return port;
}
