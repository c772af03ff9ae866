import { FakeEngines } from '#/platform/engines/fake_engines';
import type { MoneroCalls } from '#/platform/engines/monero_calls';
import { ScriptedCalls } from '../../testing/scripted_calls';

type CallName = keyof MoneroCalls;
type Answers = { [Name in CallName]: ReturnType<MoneroCalls[Name]> };

/**
 * An engine that does as the test says. It holds a sound wallet without a daemon unless the test sets other answers:
 *
 *     engine.answers.daemonBlockChainHeight = 3_000_000;
 *     const storing = engine.holdNext('store'); // storing.resolve()
 */
export class FakeMoneroEngine extends ScriptedCalls<CallName> {
  readonly answers: Answers = {
    walletManagerError: '',
    createWallet: 1,
    recoveryWallet: 1,
    openWallet: 1,
    closeWallet: true,
    addressValid: true,
    init: true,
    connectToDaemon: true,
    connected: 0,
    startRefresh: undefined,
    pauseRefresh: undefined,
    stop: undefined,
    rescanBlockchainAsync: undefined,
    store: true,
    status: 0,
    errorString: '',
    synchronized: false,
    blockChainHeight: 0,
    daemonBlockChainHeight: 0,
    getRefreshFromBlockHeight: 0,
    setRefreshFromBlockHeight: undefined,
    address: '4…',
    balance: 0n,
    unlockedBalance: 0n,
    history: [],
    seed: 'a seed',
    watchOnly: false,
    secretViewKey: 'a1',
    publicViewKey: 'a2',
    secretSpendKey: 'b1',
    publicSpendKey: 'b2',
    createTransaction: 7,
    pendingStatus: 0,
    pendingError: '',
    pendingAmount: 5n,
    pendingFee: 2n,
    pendingTxid: 'ab',
    pendingBytes: 'signed',
    pendingDiscard: undefined,
    send: { outcome: 'accepted', reason: '' },
    keepCoins: undefined,
    txStates: {
      height: 0,
      isSynchronized: false,
      states: [{ height: null, isThere: false, isDisplaced: false }],
    },
  };
  /** Answers that come before those above, one for each call. */
  readonly #next = new Map<CallName, unknown[]>();

  readonly engines = new FakeEngines({
    monero: () =>
      Object.fromEntries(
        Object.keys(this.answers).map((name) => [
          name,
          (...values: unknown[]) => this.#answer(name as CallName, ...values),
        ]),
      ),
  });

  answerNext<Name extends CallName>(name: Name, ...answers: Answers[Name][]): void {
    this.#next.set(name, [...(this.#next.get(name) ?? []), ...answers]);
  }

  /** The values of each call of this name so far. */
  valuesOf(name: CallName): readonly (readonly unknown[])[] {
    return this.calls.flatMap(([called, ...values]) => (called === name ? [values] : []));
  }

  async #answer(name: CallName, ...values: readonly unknown[]): Promise<unknown> {
    await this.play(name, ...values);
    const next = this.#next.get(name) ?? [];
    return next.length > 0 ? next.shift() : this.answers[name];
  }
}
