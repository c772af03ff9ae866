import type { CreateFakeEngine } from '#/platform/engines/fake_engines';
import { FakeEngines } from '#/platform/engines/fake_engines';
import type { ZcashCalls, ZcashEvents } from '#/platform/engines/zcash_calls';
import { ScriptedCalls } from '../../testing/scripted_calls';
import { deriveZcashAccount } from '../keys/derive_zcash_account';
import vectors from './zcash_accounts.json';

type CallName = keyof ZcashCalls;
type Answers = { [Name in CallName]: ReturnType<ZcashCalls[Name]> };

const [vector] = vectors;
if (!vector) {
  throw new Error('no account to test with');
}

/** The account that the fake engine holds. */
export const zcashTestAccount = vector;
export const zcashTestTip = 3_600_000;

/**
 * An engine that does as the test says. It holds an empty account that is scanned to the tip, until the test sets other
 * answers:
 *
 *     engine.answers.scannedHeight = null;
 *     const scanning = engine.holdNext('scan'); // scanning.resolve()
 *     engine.tell('progress', 3_500_000);
 */
export class FakeZcashEngine extends ScriptedCalls<CallName> {
  readonly answers: Answers = {
    initialise: undefined,
    isPractice: false,
    serverInfo: {
      chainName: 'main',
      blockHeight: zcashTestTip,
      estimatedHeight: zcashTestTip,
      consensusBranchId: '77190ad9',
      vendor: 'test',
      version: '1',
      latencyMs: 5,
    },
    hasSaplingParams: false,
    downloadSaplingParams: undefined,
    openDatabase: 'opened',
    closeDatabase: undefined,
    setServer: undefined,
    accounts: [{ id: 1, birthHeight: 3_550_000 }],
    createAccount: 1,
    selectAccount: undefined,
    viewingKey: vector?.viewingKey ?? '',
    scan: undefined,
    cancelScan: undefined,
    scannedHeight: zcashTestTip,
    chainHeight: zcashTestTip,
    balance: [0n, 0n, 0n, 0n],
    notes: [],
    transactions: [],
    transactionDetails: { spends: [], notes: [], outputs: [] },
    fetchTransactionDetails: undefined,
    isIronwoodActive: true,
    prepare: { id: 1, expiryHeight: zcashTestTip + 120, fee: 10_000n, inputs: [], outputs: [] },
    sign: { txid: 'ab'.repeat(32), raw: new Uint8Array([1, 2, 3]) },
    broadcast: { outcome: 'accepted' },
    storePending: undefined,
    freePlan: undefined,
    unlockNotes: undefined,
    watchMempool: undefined,
    cancelMempool: undefined,
    migration: { phase: 'done', notesToSplit: 0, notesToMove: 0, amountLeft: 0n, progress: 1, detail: '' },
    stepMigration: { kind: 'nothingToDo' },
  };
  /** Does what a call is to do beside its answer, which it can give itself. */
  readonly does: { [Name in CallName]?: (...values: Parameters<ZcashCalls[Name]>) => unknown } = {};
  #emit: Parameters<CreateFakeEngine>[0] = () => {};

  readonly engines = new FakeEngines({
    zcash: (emit) => {
      this.#emit = emit;
      return Object.fromEntries(
        (Object.keys(this.answers) as CallName[]).map((name) => [
          name,
          (...values: unknown[]) => this.#answer(name, values),
        ]),
      );
    },
  });

  constructor() {
    super();
    // It runs until it is cancelled.
    let end = () => {};
    this.does.watchMempool = () =>
      new Promise<void>((resolve) => {
        end = resolve;
      });
    this.does.cancelMempool = () => end();
    this.does.createAccount = async ({ accountIndex, birthHeight, passphrase, phrase: mnemonic }) => {
      const { viewingKey } = await deriveZcashAccount({ mnemonic, passphrase, accountIndex });
      Object.assign(this.answers, { viewingKey, accounts: [{ id: 1, birthHeight }] });
    };
  }

  tell<Name extends keyof ZcashEvents>(name: Name, value: ZcashEvents[Name]): void {
    this.#emit(name, value);
  }

  /** The values of each call of this name so far. */
  valuesOf(name: CallName): readonly (readonly unknown[])[] {
    return this.calls.flatMap(([called, ...values]) => (called === name ? [values] : []));
  }

  async #answer(name: CallName, values: readonly unknown[]): Promise<unknown> {
    await this.play(name, ...values);
    const own = await (this.does[name] as ((...given: readonly unknown[]) => unknown) | undefined)?.(
      ...values,
    );
    return own ?? this.answers[name];
  }
}
