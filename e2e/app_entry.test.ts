import { test } from 'vitest';
import { startApp } from './driver/start_app';
import { storeWallet } from './driver/store_wallet';

test('a new phone begins with onboarding, one that holds a wallet with the lock', async () => {
  const app = await startApp();
  await app.text('Welcome to Rivevir Ovuvor').waitFor();

  await storeWallet(app);
  await app.text('Welcome back').waitFor();
});
