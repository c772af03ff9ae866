/*
 * Checks that lines reach the output a test sets, and that by default only a development build
 * prints them. Output, stubs and loaded modules outlive a test, so they are put back after each.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { AppLogger, type LogLine } from './logger';

afterEach(() => {
  vi.unstubAllEnvs();
  vi.restoreAllMocks();
  vi.resetModules();
  AppLogger.init();
});

test('a test reads the lines that it asks for', () => {
  const lines: LogLine[] = [];
  const fault = new Error('fault');
  AppLogger.init((line) => lines.push(line));
  AppLogger.w('CloudBackup: sweep failed (ignored)');
  AppLogger.e('Unlock: failed', fault);
  AppLogger.init();
  // `init` without an output has restored the default, which discards lines in test runs.
  AppLogger.i('unheard');
  expect(lines).toEqual([
    { level: 'warning', message: 'CloudBackup: sweep failed (ignored)', error: undefined },
    { level: 'error', message: 'Unlock: failed', error: fault },
  ]);
});

test.each([
  ['development', true, 1],
  ['production', false, 0],
])('a %s build prints %s', async (mode, isDevelopment, lines) => {
  vi.stubEnv('MODE', mode);
  vi.stubEnv('DEV', isDevelopment);
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  // The default output is chosen while the module loads, so the environment must be stubbed before
  // this import.
  const { AppLogger: logger } = await import('./logger');
  logger.w('Unlock: slow');
  expect(warn).toHaveBeenCalledTimes(lines);
});
