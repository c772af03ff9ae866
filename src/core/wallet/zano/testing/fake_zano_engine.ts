import { FakeEngines } from '#/platform/engines/fake_engines';
import { parseJson } from '../../../utils/parse_json';
import { writeJson } from '../../../utils/write_json';
import { ScriptedCalls } from '../../testing/scripted_calls';

/** The entry points by their last name, and what passes through the synchronous call by its method. */
export type ZanoEngineCall =
  | 'init'
  | 'open'
  | 'restore'
  | 'generate'
  | 'closeWallet'
  | 'reset'
  | 'getWalletInfo'
  | 'getWalletStatus'
  | 'getConnectivityStatus'
  | 'reset_connection_url'
  | 'run_wallet'
  | (string & {});

/**
 * An engine that does as the test says. It answers `{}` unless the test gives another answer: a text as it is, any
 * other value as JSON.
 *
 *     const engine = new FakeZanoEngine();
 *     const gate = new EngineGate({ engines: engine.engines, files: new FakeFileSystem() });
 *     engine.answers.transfer = { tx_hash: 'ab' };
 *     const opening = engine.holdNext('open'); // opening.resolve()
 */
export class FakeZanoEngine extends ScriptedCalls<ZanoEngineCall> {
  readonly answers: Record<string, unknown> = {
    open: { wallet_id: 1 },
    restore: { wallet_id: 1 },
    generate: { wallet_id: 1, seed: 'a new seed' },
    build_transaction: { tx_id: 'ab', tx_blob: '00', fee: 1 },
    send_transaction: { outcome: 'accepted' },
  };

  readonly engines = new FakeEngines({
    zano: () => ({
      ZANO_PlainWallet_init: (_daemon: string, folder: string) => this.#answer('init', folder),
      ZANO_PlainWallet_generate: (...values: unknown[]) => this.#answer('generate', ...values),
      ZANO_PlainWallet_restore: (...values: unknown[]) => this.#answer('restore', ...values),
      ZANO_PlainWallet_open: (...values: unknown[]) => this.#answer('open', ...values),
      ZANO_PlainWallet_closeWallet: (handle: number) => this.#answer('closeWallet', handle),
      ZANO_PlainWallet_reset: () => this.#answer('reset'),
      ZANO_PlainWallet_getWalletInfo: (handle: number) => this.#answer('getWalletInfo', handle),
      ZANO_PlainWallet_getWalletStatus: (handle: number) => this.#answer('getWalletStatus', handle),
      ZANO_PlainWallet_getConnectivityStatus: () => this.#answer('getConnectivityStatus'),
      ZANO_PlainWallet_syncCall: (method: string, handle: number, params: string) =>
        method === 'invoke' ? this.#invoke(handle, params) : this.#answer(method, handle, params),
    }),
  });

  /** What was called so far, without the values. */
  get names(): readonly string[] {
    return this.calls.map(([name]) => name);
  }

  #invoke(handle: number, request: string): Promise<string> {
    const { method, params } = parseJson(request) as { method: string; params: unknown };
    return this.#answer(method, handle, params);
  }

  async #answer(name: ZanoEngineCall, ...values: readonly unknown[]): Promise<string> {
    await this.play(name, ...values);
    const answer = this.answers[name] ?? {};
    return typeof answer === 'string' ? answer : writeJson(answer);
  }
}
