import { isMoneroAddress } from '#/core/address/codecs/is_monero_address';
import type { MoneroCalls } from '#/platform/engines/monero_calls';
import type { CreateEngine } from '../engine';
import type { WalletKeys } from './known_wallet';
import { MoneroWallet } from './monero_wallet';
import { PendingPayment } from './pending_payment';
import { readTransactions, writeTransactions } from './signed_transaction';
import type { WalletPlace } from './thread_functions';
import type { WalletThread } from './wallet_thread';

type Answers = {
  readonly [Name in keyof MoneroCalls]: (
    ...values: Parameters<MoneroCalls[Name]>
  ) => ReturnType<MoneroCalls[Name]> | Promise<ReturnType<MoneroCalls[Name]>>;
};

/** The Monero project's own wallet code. */
export const createMoneroEngine: CreateEngine = ({ resolvePath, emit }) => {
  const wallets = new Map<number, MoneroWallet>();
  const payments = new Map<number, PendingPayment>();
  /** It gets ready while nobody has asked for a wallet yet. */
  const newWallet = () => new MoneroWallet((trouble) => emit('engine.trouble', trouble));
  let firstWallet: MoneroWallet | null = newWallet();
  let lastHandle = 0;
  let lastError = '';

  const keep = <T>(map: Map<number, T>, value: T) => {
    lastHandle += 1;
    map.set(lastHandle, value);
    return lastHandle;
  };
  const wallet = (handle: number) => found(wallets, handle, 'wallet');
  const pending = (handle: number) => found(payments, handle, 'built transaction');
  const enter = async (
    path: string,
    password: string,
    getKeys: (thread: WalletThread, place: WalletPlace) => Promise<WalletKeys>,
  ) => {
    const entered = firstWallet ?? newWallet();
    firstWallet = null;
    const place = { path: resolvePath(path), password };
    await entered.enter((thread) => getKeys(thread, place));
    lastError = entered.known.error;
    return keep(wallets, entered);
  };

  const methods: Answers = {
    walletManagerError: () => lastError,
    createWallet: (path, password) =>
      enter(path, password, (thread, place) => thread.call('create', place, null)),
    recoveryWallet: (path, password, seed, restoreHeight, seedOffset) =>
      enter(path, password, (thread, place) =>
        thread.call('create', place, { seed, restoreHeight, seedOffset }),
      ),
    openWallet: (path, password) => enter(path, password, (thread, place) => thread.call('open', place)),
    async closeWallet(handle) {
      await wallet(handle).close();
      return wallets.delete(handle);
    },
    addressValid: (address) => isMoneroAddress(address),

    async init(handle, address) {
      await wallet(handle).connect(address);
      return true;
    },
    connectToDaemon: async (handle) => (await wallet(handle).daemonHeight()) > 0,
    connected: async (handle) => ((await wallet(handle).daemonHeight()) > 0 ? 1 : 0),
    startRefresh: (handle) => wallet(handle).thread.call('startRefresh'),
    pauseRefresh: (handle) => wallet(handle).thread.call('pauseRefresh'),
    stop: (handle) => wallet(handle).stop(),
    rescanBlockchainAsync: (handle) => wallet(handle).thread.call('rescan'),
    store: (handle) => wallet(handle).thread.call('store'),
    status: (handle) => (wallet(handle).known.error === '' ? 0 : 1),
    errorString: (handle) => wallet(handle).known.error,

    synchronized: (handle) => wallet(handle).known.synchronized,
    blockChainHeight: (handle) => wallet(handle).known.height,
    daemonBlockChainHeight: (handle) => wallet(handle).daemonHeight(),
    getRefreshFromBlockHeight: (handle) => wallet(handle).known.refreshFrom,
    setRefreshFromBlockHeight: (handle, height) => wallet(handle).thread.call('setRefreshFrom', height),

    address: (handle) => wallet(handle).keys.address,
    balance: (handle) => wallet(handle).known.balance,
    unlockedBalance: (handle) => wallet(handle).known.unlockedBalance,
    history: (handle) => wallet(handle).history,
    seed: (handle, seedOffset) => wallet(handle).seed(seedOffset),
    watchOnly: (handle) => wallet(handle).keys.watchOnly,
    secretViewKey: (handle) => wallet(handle).keys.secretViewKey,
    publicViewKey: (handle) => wallet(handle).keys.publicViewKey,
    secretSpendKey: (handle) => wallet(handle).keys.secretSpendKey,
    publicSpendKey: (handle) => wallet(handle).keys.publicSpendKey,

    async createTransaction(handle, amount, address) {
      const payment = new PendingPayment(wallet(handle));
      await payment.build(amount, address);
      return keep(payments, payment);
    },
    pendingStatus: (handle) => (pending(handle).error === '' ? 0 : 1),
    pendingError: (handle) => pending(handle).error,
    pendingAmount: (handle) => pending(handle).payment.amount,
    pendingFee: (handle) => pending(handle).payment.fee,
    pendingTxid: (handle) =>
      pending(handle)
        .payment.transactions.map(({ hash }) => hash)
        .join(';'),
    pendingBytes: (handle) => writeTransactions(pending(handle).payment.transactions),
    pendingDiscard: (handle) => void payments.delete(handle),

    send(handle, bytes, isAgain) {
      const transactions = readTransactions(bytes);
      const built = [...payments.values()].flatMap(({ payment }) => payment.transactions);
      return wallet(handle).send(transactions, built, isAgain);
    },
    keepCoins: (handle, payments, givenUp) =>
      wallet(handle).thread.call(
        'keep',
        payments.flatMap(readTransactions),
        givenUp.flatMap(readTransactions),
      ),
    txStates: (handle, txIds) => wallet(handle).statesOf(txIds),
  };

  return {
    methods,
    async close() {
      await Promise.allSettled([...wallets.values()].map((each) => each.save()));
    },
  };
};

function found<T>(map: ReadonlyMap<number, T>, handle: number, name: string): T {
  const value = map.get(handle);
  if (value === undefined) {
    throw new RangeError(`The engine has no ${name} ${handle}.`);
  }
  return value;
}
