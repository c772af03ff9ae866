/*
 * Measures the Monero engine: how fast it makes and restores a wallet, and how fast it scans 2,000
 * blocks compared with monero-wallet-rpc. `withEngine` gives each measurement a new engine process
 * and data folder, while `withChain` runs a private daemon on a chain that is kept between runs.
 * Both scans restore the same seed from height 0 and put their times into `scans`. The last bench
 * only divides the medians of these, so it has to come after the two scans in the list and in the
 * same process.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdir, mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import type { MoneroCalls } from '#/platform/engines/monero_calls';
import { EngineChild } from '../host/engines/engine_child';
import { callRpc, freePort, PrivateMonerod } from '../host/engines/monero/testing/private_monerod';
import type { Bench } from './bench';
import { median } from './median';

const seed =
  'business nimbly eels adapt ritual donuts owed july venomous sipped daytime tepid rodent insult rims gourmet lumber pool yahoo tiger evicted vortex below bypass pool';
const miner =
  '9yNLtGA7BnFViQeQJddHb9UaB76navDMyT8mcmxtzbPRFh4V1XBZrDh61bpH7nuD2MAXuy3yw77rVGWpAx1jS1fCEeoMycF';
const blocks = 2_000;
/** Mining takes two minutes, once. */
const chain = resolve('node_modules/.cache/monero_chain');

/** Milliseconds of all runs. */
const scans = { own: [] as number[], other: [] as number[] };

export default [
  {
    name: 'Monero wallet made without a network',
    unit: 'ms',
    allowed: 3000,
    run: () => withEngine((call) => timed(() => call('createWallet', '/support/wallet', ''))),
  },
  {
    name: 'Monero wallet restored without a network',
    unit: 'ms',
    allowed: 3000,
    run: () => withEngine((call) => timed(() => call('recoveryWallet', '/support/wallet', '', seed, 0, ''))),
  },
  {
    name: 'Scan of 2,000 Monero blocks, monero-wallet-rpc',
    unit: 'ms',
    allowed: null,
    run: () => withChain(async (daemon) => keep(scans.other, await scanWithRpc(daemon))),
  },
  {
    name: 'Scan of 2,000 Monero blocks, this wallet',
    unit: 'ms',
    allowed: null,
    run: () => withChain(async (daemon) => keep(scans.own, await scan(daemon))),
  },
  {
    // That one computes on all cores of the machine, and this one on a single core, in WebAssembly.
    name: 'The same, as a share of monero-wallet-rpc',
    unit: '%',
    allowed: 300,
    // Medians of 6,000 ms here and 3,000 ms there give 200 %. Nothing is scanned for this one.
    run: async () => (100 * median(scans.own)) / median(scans.other),
  },
] satisfies Bench[];

/**
 * Ties the arguments and the result to the name of the call. Results are promises, as the engine
 * runs in another process.
 */
type Call = <Name extends keyof MoneroCalls>(
  name: Name,
  ...values: Parameters<MoneroCalls[Name]>
) => Promise<ReturnType<MoneroCalls[Name]>>;

async function withEngine(measure: (call: Call) => Promise<number>): Promise<number> {
  const dataFolder = await mkdtemp(join(tmpdir(), 'wallet-bench-'));
  const log = { info: console.info, warn: console.warn };
  const environment = { projectFolder: '', dataFolder, log, controls: { on() {} } };
  // A built file, looked up from the working directory, so the host has to be built before this
  // bench runs.
  const program = resolve('dist/host/engine_process.js');
  const engine = new EngineChild('monero', program, { network: 'testnet' }, environment, () => {});
  try {
    // Starting the process stays out of the figures, since the measurement begins after it. A
    // failed start still reaches the clean-up below.
    await engine.started;
    return await measure((name, ...values) => engine.call(name, values) as never);
  } finally {
    // The process ends before its folder is removed, so that it can't write there any more.
    await engine.stop();
    await rm(dataFolder, { recursive: true });
  }
}

async function withChain(measure: (daemon: PrivateMonerod) => Promise<number>): Promise<number> {
  await mkdir(chain, { recursive: true });
  const daemon = await PrivateMonerod.start(chain);
  try {
    // The height counts the first block too. A new chain has height 1 and gets 2,000 blocks, and a
    // kept one of height 2,001 gets 0.
    await daemon.mine(blocks + 1 - (await daemon.height()), miner);
    return await measure(daemon);
  } finally {
    await daemon.stop();
  }
}

function scan({ address }: PrivateMonerod): Promise<number> {
  return withEngine(async (call) => {
    // Restoring and connecting happen before the clock starts, so that the scan alone is timed.
    const wallet = await call('recoveryWallet', '/support/wallet', '', seed, 0, '');
    await call('init', wallet, address);
    await call('connectToDaemon', wallet);
    return timed(async () => {
      await call('startRefresh', wallet);
      while (!(await call('synchronized', wallet))) {
        // Asking every 5 ms makes the figure too long by about that much at most, which is little
        // beside a scan.
        await wait(5);
      }
    });
  });
}

async function scanWithRpc({ address }: PrivateMonerod): Promise<number> {
  const folder = await mkdtemp(join(tmpdir(), 'wallet-rpc-'));
  const port = await freePort();
  const rpc = spawn(
    'monero-wallet-rpc',
    [
      '--testnet',
      '--disable-rpc-login',
      `--daemon-address=${address}`,
      `--rpc-bind-port=${port}`,
      '--wallet-dir=.',
    ],
    { cwd: folder, stdio: 'ignore' },
  );
  const call = (method: string, params: object) => callRpc(`127.0.0.1:${port}`, method, params);
  try {
    while (
      !(await call('get_version', {}).then(
        () => true,
        () => false,
      ))
    ) {
      await wait(100);
    }
    await call('restore_deterministic_wallet', { filename: 'wallet', password: '', seed, restore_height: 0 });
    // The answer comes when the refresh is done, so this needs no polling.
    return await timed(() => call('refresh', { start_height: 0 }));
  } finally {
    rpc.kill('SIGKILL');
    // Waits for the real end of the process, as `kill` only sends the signal and the folder is
    // still its working directory.
    await once(rpc, 'exit');
    await rm(folder, { recursive: true });
  }
}

async function timed(work: () => Promise<unknown>): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}

/**
 * Passes the figure on as the result of its bench and also keeps it for the share.
 */
function keep(figures: number[], figure: number): number {
  figures.push(figure);
  return figure;
}
