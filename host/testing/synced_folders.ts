/*
 * Runs two syncthing processes on this machine that know only each other, each with a home, a
 * folder and ports of its own. Both devices are made before either program starts, because each
 * configuration names the ids and ports of both. Afterwards the programs are steered over their
 * REST interface, and `stop` ends them and removes everything under the common base folder.
 */
import { execFile } from 'node:child_process';
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { freePort } from '../engines/monero/testing/private_monerod';
import { ServerProgram } from './server_program';

const program = 'syncthing';
/**
 * Written into each configuration and sent with each request; the two must match.
 */
const apiKey = 'test';

interface Device {
  readonly home: string;
  readonly folder: string;
  readonly id: string;
  /**
   * The other device connects here, while `apiPort` takes the requests of `ask`.
   */
  readonly port: number;
  readonly apiPort: number;
}

/**
 * Two folders that Debian's `syncthing` keeps in step, as on two computers of one user. A file takes about a second.
 *
 *     const clouds = await SyncedFolders.start();
 *     const [here, there] = clouds.folders;
 *     await clouds.part(); // each goes on alone
 *     await clouds.meet();
 */
export class SyncedFolders {
  readonly #base: string;
  readonly #devices: readonly [Device, Device];
  readonly #programs: ServerProgram[] = [];

  private constructor(base: string, devices: readonly [Device, Device]) {
    this.#base = base;
    this.#devices = devices;
  }

  static async start(): Promise<SyncedFolders> {
    const base = await mkdtemp(join(tmpdir(), 'synced-folders-'));
    const devices = [await makeDevice(base, 'first'), await makeDevice(base, 'second')] as const;
    const clouds = new SyncedFolders(base, devices);
    try {
      await Promise.all(devices.map((device) => clouds.#run(device)));
    } catch (error) {
      // The caller gets no object to stop when the start fails, so programs and folders are
      // cleared away here.
      await clouds.stop();
      throw error;
    }
    return clouds;
  }

  get folders(): readonly [string, string] {
    const [first, second] = this.#devices;
    return [first.folder, second.folder];
  }

  async part(): Promise<void> {
    // Pausing one side is enough, since the first device has no other partner.
    await ask(this.#devices[0], 'system/pause', 'POST');
  }

  async meet(): Promise<void> {
    await ask(this.#devices[0], 'system/resume', 'POST');
  }

  async stop(): Promise<void> {
    // Killed, it would leave a second process of its own behind.
    await Promise.all(this.#programs.map((each) => each.stop('SIGTERM')));
    await rm(this.#base, { recursive: true, force: true, maxRetries: 5 });
  }

  async #run(device: Device): Promise<void> {
    // Replaces the configuration that `generate` wrote. The key pair beside it stays, and with it
    // the device's id.
    await writeFile(join(device.home, 'config.xml'), configuration(device, this.#devices));
    const running = await ServerProgram.start(
      program,
      [`--home=${device.home}`, '--no-browser', '--no-restart', '--no-upgrade'],
      device.home,
    );
    // Listed before it answers, so that `stop` also reaches a program that never got ready.
    this.#programs.push(running);
    await running.answers(
      () => ask(device, 'system/ping'),
      () => running.stop('SIGTERM'),
    );
  }
}

async function makeDevice(base: string, name: string): Promise<Device> {
  const home = join(base, name, 'home');
  const folder = join(base, name, 'cloud');
  await mkdir(home, { recursive: true });
  // Without its mark the program takes the folder for an unmounted drive.
  await mkdir(join(folder, '.stfolder'), { recursive: true });
  const run = promisify(execFile);
  // Has to come before the id is asked for, which is derived from the certificate made here.
  await run(program, ['generate', `--home=${home}`, '--no-default-folder', '--skip-port-probing']);
  const { stdout } = await run(program, ['--device-id', `--home=${home}`]);
  return { home, folder, id: stdout.trim(), port: await freePort(), apiPort: await freePort() };
}

/** It speaks to nobody but the other device, on this machine. */
function configuration({ folder, port, apiPort }: Device, devices: readonly Device[]): string {
  const members = devices.map(({ id }) => `<device id="${id}"/>`);
  const partners = devices.map(
    (device) => `<device id="${device.id}"><address>tcp://127.0.0.1:${device.port}</address></device>`,
  );
  // With discovery, relays and NAT off, the partner's fixed address is the only way to it. The
  // delays of one second keep tests from waiting long for a change or a new connection.
  return `<configuration version="36">
    <folder id="cloud" path="${folder}" type="sendreceive" fsWatcherEnabled="true" fsWatcherDelayS="1">
      ${members.join('')}
    </folder>
    ${partners.join('')}
    <gui enabled="true" tls="false"><address>127.0.0.1:${apiPort}</address><apikey>${apiKey}</apikey></gui>
    <options>
      <listenAddress>tcp://127.0.0.1:${port}</listenAddress>
      <globalAnnounceEnabled>false</globalAnnounceEnabled>
      <localAnnounceEnabled>false</localAnnounceEnabled>
      <relaysEnabled>false</relaysEnabled>
      <natEnabled>false</natEnabled>
      <reconnectionIntervalS>1</reconnectionIntervalS>
      <urAccepted>-1</urAccepted>
      <autoUpgradeIntervalH>0</autoUpgradeIntervalH>
      <crashReportingEnabled>false</crashReportingEnabled>
      <startBrowser>false</startBrowser>
    </options>
  </configuration>`;
}

async function ask({ apiPort }: Device, path: string, method = 'GET'): Promise<true> {
  const response = await fetch(`http://127.0.0.1:${apiPort}/rest/${path}`, {
    method,
    headers: { 'X-API-Key': apiKey },
  });
  // `fetch` resolves for error statuses too; without this a refused request would count as an
  // answer.
  if (!response.ok) {
    throw new Error(`${program} answers ${response.status} to "${path}".`);
  }
  // `ServerProgram.answers` repeats its question until it gets a truthy value, so returning
  // nothing would look like a program that does not start.
  return true;
}
