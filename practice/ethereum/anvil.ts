import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { createRequire } from 'node:module';
import { createInterface } from 'node:readline';
import { jsonMember } from '#/core/utils/json_member';
import { parseJson } from '#/core/utils/parse_json';
import { writeJson } from '#/core/utils/write_json';
import { RpcError } from '../servers/json_rpc';

const running = new Set<ChildProcess>();

process.once('exit', () => {
  for (const program of running) {
    program.kill();
  }
});

/**
 * A real Ethereum node with a chain of its own, which nobody mines but the test. It speaks JSON-RPC, and knows some
 * accounts that hold plenty.
 */
export class Anvil {
  readonly #process: ChildProcess;
  readonly #url: string;

  private constructor(process: ChildProcess, url: string) {
    this.#process = process;
    this.#url = url;
  }

  static async start(...options: readonly string[]): Promise<Anvil> {
    const program = spawn(programPath(), ['--no-mining', '--port', '0', ...options], {
      stdio: ['ignore', 'pipe', 'ignore'],
    });
    running.add(program);
    program.once('exit', () => running.delete(program));
    for await (const line of createInterface(program.stdout)) {
      const address = /^Listening on (.+)$/.exec(line)?.[1];
      if (address) {
        program.stdout.resume();
        return new Anvil(program, `http://${address}`);
      }
    }
    throw new Error('anvil does not start. It needs glibc 2.35 or later.');
  }

  /** The "result" of its answer. Throws an `RpcError` for a refusal. */
  async call(method: string, ...params: readonly unknown[]): Promise<unknown> {
    const answer = parseJson(await this.forward(writeJson({ jsonrpc: '2.0', id: 0, method, params })));
    const error = jsonMember(answer, 'error');
    if (error !== undefined) {
      const { code, data, message } = error as { code: number; data?: unknown; message: string };
      throw new RpcError(code, `${method}: ${message}`, data);
    }
    return jsonMember(answer, 'result');
  }

  /** Its answer to a whole request, as text. */
  async forward(request: string): Promise<string> {
    const headers = { 'Content-Type': 'application/json' };
    const response = await fetch(this.#url, { method: 'POST', headers, body: request });
    return response.text();
  }

  async stop(): Promise<void> {
    if (running.has(this.#process)) {
      const end = once(this.#process, 'exit');
      this.#process.kill('SIGKILL');
      await end;
    }
  }
}

/** The package around it would leave the program running. */
function programPath(): string {
  const processor = process.arch === 'x64' ? 'amd64' : process.arch;
  const name = process.platform === 'win32' ? 'anvil.exe' : 'anvil';
  return createRequire(import.meta.url).resolve(
    `@foundry-rs/anvil-${process.platform}-${processor}/bin/${name}`,
  );
}
