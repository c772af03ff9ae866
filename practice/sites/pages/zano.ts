/*
 * Ties a wallet library's callbacks and two buttons to one line of page text, which shows how the
 * connection stands. Credentials that the wallet saved earlier put a greeting there as the page
 * loads, before anybody presses a button.
 */
import { zanoWallet as ZanoWallet } from 'zano_web3/web';

const get = (id: string) => document.getElementById(id) as HTMLElement;
const account = get('account');

const wallet = new ZanoWallet({
  authPath: '/api/auth',
  useLocalStorage: true,
  onConnectStart: () => {
    account.textContent = 'Connecting …';
  },
  onConnectEnd: ({ address, alias }: { address: string; alias?: string }) => {
    // An empty alias counts as none, and the address is shown.
    account.textContent = `Connected as ${alias ? `@${alias}` : address}`;
  },
  onConnectError: (message: string) => {
    account.textContent = `Not connected: ${message}`;
  },
});

const saved = wallet.getSavedWalletCredentials();
if (saved) {
  account.textContent = `Welcome back, ${saved.address}`;
}
get('connect').addEventListener('click', () => void wallet.connect());
get('forget').addEventListener('click', () => {
  wallet.cleanWalletCredentials();
  account.textContent = 'Nobody is connected.';
});
