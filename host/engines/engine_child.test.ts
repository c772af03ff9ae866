import { type ChildProcess, fork } from 'node:child_process';
import { EventEmitter } from 'node:events';
import { expect, test, vi } from 'vitest';
import { EngineEndedError } from '#/platform/engines/engines';
import { EngineChild } from './engine_child';

vi.mock('node:child_process', () => ({ fork: vi.fn() }));

test('an engine that can not be started for lack of file handles ends nobody else', async () => {
  const kill = vi.fn();
  // What Node gives then: nothing but its events, and `kill` takes the own process group for the process.
  const child = Object.assign(new EventEmitter(), { pid: undefined, kill });
  vi.mocked(fork).mockReturnValue(child as unknown as ChildProcess);
  process.nextTick(() => child.emit('error', new Error('spawn node EMFILE')));
  const log = { info: vi.fn(), warn: vi.fn() };
  const engine = new EngineChild('monero', '/engine_process.js', {}, { dataFolder: '/', log }, () => {});
  await expect(engine.started).rejects.toThrow(EngineEndedError);
  await engine.stop();
  expect(kill).not.toHaveBeenCalled();
  expect(log.warn.mock.calls).toEqual([[expect.stringContaining('EMFILE')]]);
});
