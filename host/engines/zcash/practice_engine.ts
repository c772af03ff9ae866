/*
 * Puts together the answers of the practice engine from a ledger, a network that plays the nodes,
 * and at most one open wallet with its payments. The state is held in the variables of one
 * closure, and the answers read it at each call. `initialise` has to come before the calls about
 * Sapling files, `setServer` before those that ask a node, and `openDatabase` before those about a
 * wallet; otherwise they are refused. Scans and mempool watches run until they end or their signal
 * is aborted.
 */
import { deriveZcashAccount } from '#/core/wallet/zcash/keys/derive_zcash_account';
import type { ZcashEvents } from '#/platform/engines/zcash_calls';
import type { CreateEngine } from '../engine';
import { EngineRefusal } from '../engine_refusal';
import { withTroubles, type ZcashAnswers } from './call_answers';
import { describeCoin, describeTransaction, detailsOf } from './describe_transaction';
import { Ledger, sumOf } from './ledger';
import { ledgerPath } from './ledger_path';
import { describeMigration, stepMigration } from './migration';
import { Payments } from './payments';
import { orNoServer, PracticeNetwork } from './practice_network';
import type { PracticeSettings } from './practice_settings';
import { PracticeWallet } from './practice_wallet';
import { SaplingFiles } from './sapling_files';
import { scanBlocks } from './scan_blocks';
import { ownAddresses } from './wallet_view';
import { watchMempool } from './watch_mempool';

/** A practice wallet has one account. */
const accountId = 1;

/** Answers as a real engine does, over a ledger on this computer: nothing in it is worth anything. */
export const createPracticeEngine: CreateEngine = ({ resolvePath, emit, settings: first }) => {
  // `configure` replaces this object, so the parts below get a function that reads it and not the
  // object itself.
  let settings: PracticeSettings = first;
  const ledger = new Ledger(resolvePath(ledgerPath), () => settings.blockTime);
  const network = new PracticeNetwork(ledger, () => settings);
  let saplingFiles: SaplingFiles | null = null;
  let server: string | null = null;
  // The wallet and its payments are set and cleared together, so neither can belong to another
  // file.
  let open: { readonly wallet: PracticeWallet; readonly payments: Payments } | null = null;
  let scans = new AbortController();
  let mempool = new AbortController();

  const tell = <Name extends keyof ZcashEvents>(name: Name, value: ZcashEvents[Name]) => emit(name, value);
  const node = () => present(server, 'There is no server yet.');
  const opened = () => present(open, 'No wallet is open.');
  const sapling = () => present(saplingFiles, 'The engine is not initialised.');
  // Counts as active when the setting is left out.
  const isIronwoodActive = () => settings.isIronwoodActive ?? true;
  const cancelScan = () => {
    // An aborted controller stays aborted, so a new one takes its place; with the old one the next
    // scan would be stopped from the start.
    scans.abort();
    scans = new AbortController();
  };
  const cancelMempool = () => {
    mempool.abort();
    mempool = new AbortController();
  };
  /** All calls of one run go to the same server. */
  const tipOfNow = () => {
    const bound = node();
    return () => network.tip(bound);
  };
  const walletOf = (wallet: PracticeWallet) => ({
    wallet,
    payments: new Payments(wallet, {
      // Looked up at each call, unlike in `tipOfNow`: a payment goes to the server that is set
      // when it is sent.
      tip: () => network.tip(node()),
      submit: (transaction) => network.submit(node(), transaction),
      hasSaplingParams: () => sapling().areThere(),
      isIronwoodActive,
    }),
  });

  const answers: ZcashAnswers = {
    initialise(dataFolder) {
      saplingFiles = new SaplingFiles(resolvePath(`${dataFolder}/.zcash-params`));
    },
    isPractice: () => true,
    serverInfo: (url) => network.info(url),
    hasSaplingParams: () => sapling().areThere(),
    async downloadSaplingParams() {
      if (settings.isOffline) {
        throw new EngineRefusal('dns error: failed to lookup address information');
      }
      await sapling().download();
    },

    async openDatabase(path, password) {
      if (open) {
        throw new EngineRefusal('Another wallet is open.');
      }
      // If the ledger can't be read, the call fails here, before the wallet's file is opened.
      await ledger.height();
      const wallet = await PracticeWallet.open(resolvePath(path), password, ledger);
      // A wrong password or a damaged file is an answer, not an error, and leaves no wallet open.
      if (typeof wallet === 'string') {
        return wallet;
      }
      // A new wallet has no account yet; `createAccount` tells the ledger of its addresses later.
      if (wallet.accountOrNull) {
        await ledger.addWallet(ownAddresses(wallet.accountOrNull));
      }
      open = walletOf(wallet);
      return 'opened';
    },
    async closeDatabase() {
      const { wallet } = opened();
      // Both runs are told to stop before the file closes. `open` is cleared before the wait, so
      // calls that come meanwhile are refused.
      cancelScan();
      cancelMempool();
      open = null;
      await wallet.close();
    },
    setServer(url) {
      server = url;
    },
    accounts() {
      const { accountOrNull: account } = opened().wallet;
      return account ? [{ id: accountId, birthHeight: account.birthHeight }] : [];
    },
    async createAccount({ accountIndex, birthHeight, passphrase, phrase }) {
      const { wallet } = opened();
      const keys = await deriveZcashAccount({ mnemonic: phrase, passphrase, accountIndex });
      // The check is made inside the change, on the very state that would be replaced. The phrase
      // is used for deriving the keys and is not part of what is stored.
      await wallet.change(({ account }) => {
        if (account) {
          throw new EngineRefusal('A practice wallet has one account.');
        }
        const { unifiedAddress, viewingKey } = keys;
        return { account: { birthHeight, unifiedAddress, viewingKey } };
      });
      // Comes after the change, so the ledger doesn't learn of an account that was refused or
      // could not be saved.
      await ledger.addWallet(ownAddresses(wallet.account));
      return accountId;
    },
    selectAccount(id) {
      if (id !== accountId || !opened().wallet.account) {
        throw new EngineRefusal('There is no such account.');
      }
    },
    viewingKey: () => opened().wallet.account.viewingKey,

    scan: (target) =>
      scanBlocks(opened().wallet, {
        target,
        tip: tipOfNow(),
        // Read through a function, so a new speed can reach a scan that is already running.
        speed: () => settings.scanSpeed,
        onProgress: (height) => tell('progress', height),
        signal: scans.signal,
      }),
    cancelScan,
    scannedHeight: () => opened().wallet.scannedHeight,
    chainHeight: () => network.tip(node()),

    balance() {
      const { notes } = opened().wallet.view;
      // The index is the pool number, and a pool without notes gives 0. Locked notes count too.
      return [0, 1, 2, 3].map((pool) => sumOf(notes.filter((note) => note.pool === pool)));
    },
    notes: () =>
      opened().wallet.view.notes.map((note) => {
        const { height, isLocked } = note;
        return { ...describeCoin(note), height, isLocked };
      }),
    transactions() {
      const { wallet } = opened();
      // The row number given here is what `transactionDetails` takes to find the transaction
      // again.
      return wallet.view.transactions.map((own) => describeTransaction(own, wallet.rowOf(own)));
    },
    transactionDetails: (row) => detailsOf(opened().wallet.transactionAt(row)),
    async fetchTransactionDetails() {
      // There is nothing to fetch, but the node is asked all the same, so that the call fails when
      // it is lost.
      await network.tip(node());
    },
    async isIronwoodActive() {
      await network.tip(node());
      return isIronwoodActive();
    },

    // `async` turns the refusal thrown by `opened` into a rejected promise. A lost node becomes an
    // answer of the kind `noServer`.
    prepare: async (payment) => orNoServer(opened().payments.prepare(payment)),
    sign: (plan) => opened().payments.sign(plan),
    broadcast: (expiryHeight, raw) => opened().payments.broadcast(expiryHeight, raw),
    // The expiry height is not used: the txid is enough for the payments to find theirs.
    storePending: (_, txid) => opened().payments.storePending(txid),
    freePlan: (plan) => opened().payments.freePlan(plan),
    unlockNotes: () => opened().payments.unlockNotes(),

    watchMempool: () =>
      watchMempool(opened().wallet, {
        ledger,
        tip: tipOfNow(),
        onMessage: (message) => tell('mempool', message),
        signal: mempool.signal,
      }),
    cancelMempool,

    migration: () => describeMigration(opened().wallet),
    async stepMigration() {
      const { payments, wallet } = opened();
      // Before Ironwood is active no node is asked and no transaction made.
      return isIronwoodActive() ? orNoServer(stepMigration(wallet, payments)) : { kind: 'nothingToDo' };
    },
  };

  return {
    methods: withTroubles(
      answers,
      () => settings,
      (text) => emit('engine.trouble', text),
    ),
    configure(changed) {
      // Nothing is merged: a setting that is left out is back at its default.
      settings = changed;
    },
    async close() {
      cancelScan();
      // Closing an engine without an open wallet is no error, unlike `closeDatabase`.
      await open?.wallet.close();
    },
  };
};

function present<T>(value: T | null, complaint: string): T {
  // Only null is refused; other empty values pass.
  if (value === null) {
    throw new EngineRefusal(complaint);
  }
  return value;
}
