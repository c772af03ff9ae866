import type { App } from './app';

/** The app starts anew on a phone that holds a Zano wallet; its file can't be opened. */
export async function storeWallet(app: App): Promise<void> {
  const { files, preferences, secretStore } = await app.openBridge();
  await files.writeBytes('/support/wallet_zano_1', new Uint8Array([1]));
  await secretStore.write('wallet_file_zano_1', '/support/wallet_zano_1');
  await secretStore.write('wallet_password_zano_1', 'none that opens it');
  await secretStore.write('pin_hash_primary', 'none that matches');
  const wallets = [{ id: 'zano_1', coin: 'zano', displayName: 'Zano Wallet', createdAt: 1 }];
  await preferences.write('wallet_registry_v1', { kind: 'string', value: JSON.stringify(wallets) });
  await app.reload();
}
