import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { readFile } from 'node:fs/promises';
import { createServer } from 'node:net';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DatabaseError } from '#/platform/databases/databases';
import { EngineEndedError, type EngineProcess } from '#/platform/engines/engines';
import { HostEngines } from '#/platform/engines/host_engines';
import { childModule } from '../children/child_module';
import { isRunning } from '../children/is_running';
import { listening } from '../testing/listening';
import { type LocalHost, startLocalHost } from '../testing/local_host';
import { ownFolder } from '../testing/own_folder';
import { createEnginesService } from './engines_service';
import type { HostServiceTable } from './host_service';

let host: LocalHost;
let engine: EngineProcess;
beforeEach(async () => {
  host = await startLocalHost();
  engine = await startEcho();
});
afterEach(() => host.stop());

async function startEcho(): Promise<EngineProcess> {
  return new HostEngines(await host.connect()).start('echo');
}

interface ProcessDescription {
  readonly pid: number;
  readonly environment: Readonly<Record<string, string>>;
  readonly values: readonly string[];
}

async function describeProcess(): Promise<ProcessDescription> {
  return (await engine.call('describeProcess')) as ProcessDescription;
}

test('values and errors arrive as they were sent', async () => {
  const value = { amount: 2n ** 80n, none: null, map: new Map([['a', [1.5, 'é']]]) };
  expect(await engine.call('echo', value)).toEqual(value);
  const bytes = (await engine.call('echo', new Uint8Array([1, 2, 255]))) as Uint8Array;
  expect([...bytes]).toEqual([1, 2, 255]);
  const error = await engine.call('fail').catch((reason) => reason);
  expect(error).toBeInstanceOf(DatabaseError);
  expect(error).toMatchObject({ code: 'Full', message: 'no room' });
  await expect(engine.call('toString')).rejects.toThrow('has no method "toString"');
});

test('a parked call keeps no other out and is freed by a later one', async () => {
  const parked = Array.from({ length: 20 }, (_, index) => engine.call('park', `${index}`));
  const late = engine.call('echoLater', 'late', 50);
  expect(await engine.call('echo', 'now')).toBe('now');
  await Promise.all(parked.map((_, index) => engine.call('free', `${index}`, index)));
  expect(await Promise.all(parked)).toEqual(parked.map((_, index) => index));
  expect(await late).toBe('late');
});

test('events reach the listeners of their own engine until these cancel', async () => {
  const other = await new HostEngines(await host.connect()).start('echo');
  const heard: unknown[] = [];
  const cancel = other.onEvent((name, value) => heard.push([name, value]));
  await other.call('emit', 'height', 5n);
  cancel();
  await other.call('emit', 'height', 6n);
  expect(heard).toEqual([['height', 5n]]);
});

test('a crash ends every waiting call, and is logged without what the error said', async () => {
  const waiting = [engine.call('park', 'a'), engine.call('crash')];
  for (const call of waiting) {
    await expect(call).rejects.toThrow(EngineEndedError);
  }
  await engine.ended;
  await expect(engine.call('echo', 1)).rejects.toThrow(EngineEndedError);
  await engine.stop();
  expect(host.log.join('\n')).toMatch(/Engines: echo crashed: RangeError\n.*echo_engine/);
  expect(host.log.join('\n')).not.toContain('abandon');
});

test('an engine goes on after an error that nobody waited for', async () => {
  await engine.call('failUnnoticed');
  expect(await engine.call('echoLater', 1, 10)).toBe(1);
  expect(host.log.join('\n')).toMatch(/Engines: echo goes on after RangeError\n.*echo_engine/);
  expect(host.log.join('\n')).not.toContain('abandon');
});

test('an engine ends with its page, after it could save', async () => {
  const { pid } = await describeProcess();
  await host.connect();
  expect(isRunning(pid)).toBe(false);
  expect(await readFile(join(host.dataFolder, 'support', 'echo'), 'utf8')).toBe('closed');
  expect(host.log).toEqual([]);
});

test('an engine that answers nothing any more is killed', async () => {
  const blocked = engine.call('block');
  blocked.catch(() => {});
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const stopped = engine.stop();
  await new Promise(setImmediate);
  vi.advanceTimersByTime(3_000);
  vi.useRealTimers();
  await stopped;
  await expect(blocked).rejects.toThrow(EngineEndedError);
});

test('an engine gets nothing of the host but its data folder, and trusts whom the host trusts', async () => {
  vi.stubEnv('RIVEVIR_PASSWORD', 'secret');
  vi.stubEnv('NODE_EXTRA_CA_CERTS', '/of_the_office.pem');
  vi.stubEnv('NODE_USE_SYSTEM_CA', '1');
  engine = await startEcho();
  vi.unstubAllEnvs();
  const { environment, values } = await describeProcess();
  expect(values).toEqual(['echo']);
  expect(environment.RIVEVIR_DATA).toBe(host.dataFolder);
  expect(Object.keys(environment).filter((key) => /RIVEVIR|NODE|npm/.test(key))).toEqual([
    'NODE_EXTRA_CA_CERTS',
    'NODE_USE_SYSTEM_CA',
    'RIVEVIR_DATA',
  ]);
});

test('an engine does not outlive a killed host', async () => {
  const script = `
    const child = require('node:child_process').fork(process.argv[1], ['echo'], { serialization: 'advanced' });
    child.send([1, 'start', [{}]]);
    child.on('message', ([id]) => {
      if (id === 1) {
        child.send([2, 'call', ['echoLater', ['', 60_000]]]);
        child.send([3, 'call', ['echo', ['']]]);
      } else {
        console.log('at work');
      }
    });
  `;
  const parent = spawn(process.execPath, ['-e', script, await childModule('engine_process')], {
    env: { RIVEVIR_DATA: host.dataFolder },
  });
  await once(parent.stdout, 'data');
  parent.kill('SIGKILL');
  // The engine holds the same output, which closes with the last who holds it.
  await once(parent, 'close');
});

test('settings given to the host reach running engines and later ones', async () => {
  await host.control('engines.configure', { engine: 'echo', settings: { slow: true } });
  expect(await engine.call('settings')).toMatchObject({ slow: true });
  engine = await startEcho();
  expect(await engine.call('settings')).toMatchObject({ slow: true });
});

test('engines lose the network with the rest of the phone', async () => {
  const server = createServer();
  const { port, close } = await listening(server);
  const expectLoss = (engine: EngineProcess) =>
    expect(engine.call('holdConnection', port)).rejects.toThrow('the network is down');
  const loss = expectLoss(engine);
  await once(server, 'connection');
  await host.control('connectivity.set', ['none']);
  await loss;
  await expectLoss(engine);
  await expectLoss(await startEcho());
  await host.control('connectivity.set', null);
  await close();
});

test('an unknown engine never started', async () => {
  const engines = new HostEngines(await host.connect());
  await expect(engines.start('__proto__')).rejects.toThrow(EngineEndedError);
});

test('when another host takes the data over, engines end without saving', async () => {
  const lost = Promise.withResolvers<void>();
  await host.stop();
  host = await startLocalHost(
    (environment) =>
      ({
        engines: createEnginesService({ ...environment, hold: { ...ownFolder, lost: lost.promise } }),
      }) as HostServiceTable,
  );
  engine = await startEcho();
  lost.resolve();
  await engine.ended;
  await expect(readFile(join(host.dataFolder, 'support/echo'))).rejects.toThrow('ENOENT');
});
