import { beforeEach, expect, test, vi } from 'vitest';
import { type FakeEngine, FakeEngines } from '#/platform/engines/fake_engines';
import { EngineStarter } from './engine_starter';
import { EngineStoppedException } from './engine_stopped_exception';

type EchoCalls = { readonly echo: (text: string) => string };

let engines: FakeEngines;
let starter: EngineStarter<EchoCalls>;
const onEnded = vi.fn();

beforeEach(() => {
  onEnded.mockReset();
  engines = new FakeEngines({ echo: (): FakeEngine => ({ echo: (text: string) => text }) });
  starter = new EngineStarter(engines, 'echo', onEnded);
});

test('the engine that was started ahead is the one that is used, by one wallet', async () => {
  starter.warmUp();
  starter.warmUp();
  const [mine, theirs] = await Promise.all([starter.take(), starter.take()]);
  expect(mine).not.toBe(theirs);
  expect(engines.processes).toHaveLength(2);
  expect(await mine.call('echo', 'a wallet')).toBe('a wallet');
});

test('after its end the next call starts another, and what was opened in the old one never gets there', async () => {
  const old = await starter.get();
  expect(await starter.get()).toBe(old);
  engines.processes[0]?.crash();
  await old.ended;
  await vi.waitFor(() => expect(onEnded).toHaveBeenCalledTimes(1));
  await expect(old.call('echo', '')).rejects.toEqual(new EngineStoppedException());
  expect(await (await starter.get()).call('echo', 'again')).toBe('again');
});

test('an engine that did not start is tried again', async () => {
  const start = vi.spyOn(engines, 'start').mockRejectedValueOnce(new Error('no memory'));
  starter.warmUp();
  await vi.waitFor(() => expect(start).toHaveBeenCalledTimes(1));
  await vi.waitFor(async () => expect(await (await starter.get()).call('echo', 'up')).toBe('up'));
});
