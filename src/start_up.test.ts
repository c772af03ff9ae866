/*
 * Runs the real start against a fake device and checks how it treats the settings: a missing file
 * is no failure, and a present one is read first. Locator and spies are shared state, so both are
 * put back after each test.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { Env } from './config/env';
import { AppLogger } from './core/utils/logger';
import { createFakeDevice } from './platform/fake_device';
import { startUp } from './start_up';
import { sl } from './toolkit/locator';

afterEach(() => {
  sl.reset();
  vi.restoreAllMocks();
});

test('without a settings file the app says so once and starts with its defaults', async () => {
  const warn = vi.spyOn(AppLogger, 'w');
  await startUp(createFakeDevice());
  expect(warn.mock.calls.filter(([line]) => line.includes('.env'))).toEqual([
    ['Could not load .env — copy .env.example to .env. (Error: ENOENT: .env)'],
  ]);
  expect(Env.heliusApiKey).toBe('');
});

test('the settings are read before any service is made', async () => {
  const device = createFakeDevice();
  device.appSettings.env = 'HELIUS_API_KEY=abc';
  let keyAtFirst: string | null = null;
  const register = sl.registerSingleton.bind(sl);
  vi.spyOn(sl, 'registerSingleton').mockImplementation((token, instance) => {
    // `??=` keeps the first reading only. An empty key is not null, so a service registered too
    // early would leave '' here for good.
    keyAtFirst ??= Env.heliusApiKey;
    register(token, instance);
  });
  await startUp(device);
  expect(keyAtFirst).toBe('abc');
});
