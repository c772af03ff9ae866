import { test } from 'vitest';
import { startApp } from './driver/start_app';

test('a new phone begins with onboarding, one that holds a wallet with the lock', async () => {
  const newcomer = await startApp();
  await newcomer.text('Welcome to Rivevir Ovuvor').waitFor();
  const owner = await startApp({ wallets: ['zano'] });
  await owner.text('Welcome back').waitFor();
});
