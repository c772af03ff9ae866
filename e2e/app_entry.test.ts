import { test } from 'vitest';
import { startApp } from './driver/start_app';

test('a new phone begins with onboarding, one that holds a wallet with the lock', async () => {
  const app = await startApp();
  await app.text('Welcome to Rivevir Ovuvor').waitFor();

  const { files, preferences, secretStore } = await app.openBridge();
  await files.writeBytes('/support/wallet_zano_1', new Uint8Array([1]));
  await secretStore.write('wallet_file_zano_1', '/support/wallet_zano_1');
  const wallets = [{ id: 'zano_1', coin: 'zano', displayName: 'Zano Wallet', createdAt: 1 }];
  await preferences.write('wallet_registry_v1', { kind: 'string', value: JSON.stringify(wallets) });
  await app.reload();
  await app.text('Welcome back').waitFor();
});
