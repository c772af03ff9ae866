import { once } from 'node:events';
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { request } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { createBase58check } from '@scure/base';
import { Address } from '@scure/btc-signer';
import { sha256 } from '#/core/crypto/sha256';
import { ServerProgram } from '../../host/testing/server_program';
import type { ElectrumServer } from '../../practice/bitcoin/electrum_server';

const base58check = createBase58check(sha256);
const login = { rpcuser: 'user', rpcpassword: 'password' };
/** What "vpub…" begins with. */
const testKeyMark = [0x04, 0x5f, 0x1c, 0xf6];
const testNetwork = { bech32: 'bcrt', pubKeyHash: 0x6f, scriptHash: 0xc4, wif: 0xef };

/**
 * Debian's `electrum` with a wallet of its own: what it takes and pays is right. It wants a chain whose blocks are all
 * mined, from height 0 on.
 */
export class ElectrumWallet {
  readonly #program: ServerProgram;
  readonly #folder: string;

  private constructor(program: ServerProgram, folder: string) {
    this.#program = program;
    this.#folder = folder;
  }

  /** Connected, but without a wallet yet. */
  static async start(server: ElectrumServer): Promise<ElectrumWallet> {
    const folder = await mkdtemp(join(tmpdir(), 'electrum-'));
    await mkdir(join(folder, 'regtest'));
    await writeFile(join(folder, 'regtest/config'), JSON.stringify({ config_version: 3, ...login }));
    const options = ['--regtest', '-D', folder, 'daemon', '--oneserver', '-s', `${server.address}:t`];
    const program = await ServerProgram.start('electrum', options);
    const wallet = new ElectrumWallet(program, folder);
    await program.answers(
      async () => (await wallet.call<{ connected: boolean }>('getinfo')).connected,
      () => wallet.stop(),
    );
    return wallet;
  }

  async create(): Promise<void> {
    await this.call('create');
    await this.call('load_wallet');
  }

  /** Looks after the native SegWit addresses of an account, given its extended public key ("xpub…"). */
  async watch(accountKey: string): Promise<void> {
    const testKey = base58check.decode(accountKey);
    testKey.set(testKeyMark);
    await this.call('restore', { text: base58check.encode(testKey) });
    await this.call('load_wallet');
  }

  async call<Result>(method: string, params: object = {}): Promise<Result> {
    const asked = request({
      socketPath: join(this.#folder, 'regtest/daemon_rpc_socket'),
      method: 'POST',
      auth: `${login.rpcuser}:${login.rpcpassword}`,
    });
    asked.end(JSON.stringify({ jsonrpc: '2.0', id: 0, method, params }));
    const [response] = await once(asked, 'response');
    const { result, error } = JSON.parse(await text(response));
    if (error) {
      throw new Error(`${method}: ${error.message}`);
    }
    return result;
  }

  /** An address of the main network that nobody has paid yet. */
  async address(): Promise<string> {
    return Address().encode(Address(testNetwork).decode(await this.call('getunusedaddress')));
  }

  /** In satoshis, with what waits for a block. */
  async balance(): Promise<bigint> {
    const parts = await this.call<Record<string, string>>('getbalance');
    return Object.values(parts).reduce((sum, coins) => sum + BigInt(Math.round(Number(coins) * 1e8)), 0n);
  }

  /** To an address of the main network. Gives the transaction's id. */
  async pay(address: string, satoshis: bigint): Promise<string> {
    const destination = Address(testNetwork).encode(Address().decode(address));
    const tx = await this.call('payto', { destination, amount: `${Number(satoshis) / 1e8}` });
    return this.call('broadcast', { tx });
  }

  async stop(): Promise<void> {
    await this.#program.stop();
    await rm(this.#folder, { recursive: true, force: true });
  }
}
