import { withTimeLimit } from '#/toolkit/timers';
import {
  EngineBusyException,
  EngineUnresponsiveException,
  WalletClosedException,
  WalletException,
} from '../../error/exceptions';
import { errorType } from '../../utils/error_type';
import type { JsonObject } from '../../utils/json_object';
import { AppLogger } from '../../utils/logger';
import { PhaseTimer } from '../../utils/phase_timer';
import { answerWithin, formatLimit } from '../engine/answer_within';
import { EngineStoppedException } from '../engine/engine_stopped_exception';
import { guarded } from '../engine/guarded';
import { RunningCalls } from '../engine/running_calls';
import { storeQuietly } from '../engine/store_quietly';
import type {
  EngineGate,
  GenerateWalletRequest,
  OpenWalletRequest,
  RestoreWalletRequest,
} from './engine_gate';
import type { EngineLifecycleCalls } from './engine_lifecycle_calls';
import { engineLimits } from './engine_limits';
import { decodeInvokeResponse } from './invoke_protocol';
import { summariseResponse } from './summarise_response';
import { parseSeed } from './wallet_replies';
import { zanoEngineNodeUrl } from './zano_engine_node_url';

/**
 * One wallet's way to the engine, used for one open only: what is asked after `close` or `interruptForSwitch` began
 * fails with a `WalletClosedException`. A time limit ends the wait, never the call.
 */
export class WalletWorker {
  readonly #gate: EngineGate;
  readonly #running = new RunningCalls();
  #hasOpened = false;
  #isClosing = false;

  constructor(gate: EngineGate) {
    this.#gate = gate;
  }

  async open(request: OpenWalletRequest): Promise<void> {
    await this.#gate.open(this, request);
    this.#hasOpened = true;
  }

  async restore(request: RestoreWalletRequest): Promise<void> {
    await this.#gate.restore(this, request);
    this.#hasOpened = true;
  }

  /** Gives the new wallet's seed phrase. */
  async generate(request: GenerateWalletRequest): Promise<string> {
    const reply = await this.#gate.generate(this, request);
    this.#hasOpened = true;
    return parseSeed(reply);
  }

  /** `isPaused`: the app is in the background, so that the next open needn't wait for a close that takes too long. */
  close({ budgetMs, isPaused }: { budgetMs: number; isPaused: boolean }): Promise<void> {
    this.#isClosing = true;
    const timer = new PhaseTimer();
    return this.#gate.run('close', async () => {
      timer.lap('gate');
      if (this.#gate.handleOf(this) === null) {
        return;
      }
      const isQuiet = await this.#running.quiesce(engineLimits.quiesceBeforeClose, 'Zano close');
      timer.lap('quiesce');
      if (!isQuiet && this.#gate.canResetUnder(this)) {
        await this.#resetForClose(timer);
        return;
      }
      if (!isQuiet) {
        AppLogger.w(
          `Zano close: ${this.#running.count} native call(s) still parked, but the engine is not free to reset; issuing closeWallet anyway.`,
        );
      }
      if (await this.#gate.closeWallet(this, budgetMs, isPaused)) {
        timer.lap('closeWallet');
        AppLogger.i(`perf.close.worker ${timer.summary()}`);
      }
    });
  }

  /** Stops the wallet's scan at once, without saving how far it came. */
  interruptForSwitch(): Promise<void> {
    this.#isClosing = true;
    return this.#gate.run('interrupt scan for switch', async () => {
      if (this.#gate.handleOf(this) === null) {
        return;
      }
      const isQuiet = await this.#running.quiesce(engineLimits.quiesceBeforeInterrupt, 'Zano scan interrupt');
      if (!this.#gate.canResetUnder(this)) {
        AppLogger.w(
          'Zano scan interrupt: the engine is not free to reset; it is reset before the next open.',
        );
        this.#gate.abandon(this);
        throw new EngineBusyException('The wallet engine is still finishing another operation');
      }
      if (!isQuiet) {
        AppLogger.w(
          `Zano scan interrupt: ${this.#running.count} native call(s) still parked after ${engineLimits.quiesceBeforeInterrupt / 1000}s; resetting anyway — the stop signal is what frees them.`,
        );
      }
      await this.#gate.resetUnder(this, 'wallet switch');
    });
  }

  /** Without a time limit: a payment is never given up. */
  invoke(method: string, params: JsonObject): Promise<JsonObject> {
    return guarded(`Wallet invoke "${method}"`, async () =>
      this.#call((calls, handle) => calls.invoke(handle, method, params)),
    );
  }

  invokeRead(method: string, params: JsonObject = {}): Promise<JsonObject> {
    const label = `invoke "${method}"`;
    return guarded(`Wallet ${label}`, async () =>
      this.#readInTime(
        label,
        this.#call((calls, handle) => calls.invoke(handle, method, params)),
      ),
    );
  }

  async store(): Promise<void> {
    await this.invoke('store', {});
  }

  /** `reason` is for the log. Gives whether the wallet was saved in time. */
  async storeQuietly(reason: string): Promise<boolean> {
    const isStored = await storeQuietly(this.store(), (error) =>
      AppLogger.w(`ZanoFfiWallet store() ${reason} failed (non-fatal, ${errorType(error)})`),
    );
    if (isStored) {
      AppLogger.i(`ZanoFfiWallet persisted wallet file (${reason})`);
    }
    return isStored;
  }

  /** `seedPassword` is the phrase's own passphrase; empty when it has none. */
  getRestoreInfo(seedPassword: string): Promise<JsonObject> {
    return this.invokeRead('get_restore_info', { seed_password: seedPassword });
  }

  getWalletInfo(): Promise<JsonObject> {
    return guarded('Wallet getWalletInfo', async () => {
      const call = this.#call((calls, handle) => calls.getWalletInfo(handle));
      return decodeInvokeResponse(await this.#readInTime('getWalletInfo', call), 'getWalletInfo');
    });
  }

  getWalletStatus(): Promise<JsonObject> {
    return guarded('Wallet getWalletStatus', async () => {
      const call = this.#call((calls, handle) => calls.getWalletStatus(handle));
      return decodeInvokeResponse(await answerWithin(call, engineLimits.status), 'getWalletStatus');
    });
  }

  getConnectivityStatus(): Promise<string> {
    return guarded('Wallet getConnectivityStatus', async () => {
      this.#ensureReadsAllowed();
      const call = this.#running.track(this.#gate.calls.getConnectivityStatus());
      const reply = await answerWithin(call, engineLimits.read);
      AppLogger.i(`Zano connectivity: ${reply}`);
      return reply;
    });
  }

  /** Binds the wallet to a node. Whether the node answers is seen by the sync. */
  resetConnectionUrl(nodeUrl: string): Promise<void> {
    return guarded('Wallet resetConnectionUrl', async () => {
      const url = zanoEngineNodeUrl(nodeUrl);
      const reply = await this.#control(
        (calls, handle) => calls.resetConnectionUrl(handle, url),
        `Zano node bind to "${nodeUrl}" timed out (engine unresponsive); sync polls will surface connectivity`,
      );
      AppLogger.i(`Zano bound node "${nodeUrl}": ${summariseResponse(reply)}`);
    });
  }

  /** Starts the refresh loop, in which the engine syncs by itself. */
  runWallet(): Promise<JsonObject> {
    return guarded('Wallet run_wallet', async () => {
      const reply = await this.#control(
        (calls, handle) => calls.runWallet(handle),
        'Zano run_wallet timed out (engine unresponsive)',
      );
      AppLogger.i(`Zano run_wallet result: ${summariseResponse(reply)}`);
      try {
        return decodeInvokeResponse(reply, 'run_wallet');
      } catch (error) {
        if (error instanceof WalletException) {
          return {}; // No answer is no refusal.
        }
        throw error;
      }
    });
  }

  #call<T>(call: EngineCall<T>): Promise<T> {
    const handle = this.#requireHandle();
    return this.#running.track(call(this.#gate.calls, handle));
  }

  /** A handle can come again: an answer that arrives after the end of this wallet may tell of the next one. */
  async #readInTime<T>(label: string, call: Promise<T>): Promise<T> {
    const answer = await withTimeLimit(call, engineLimits.read, () => {
      throw new EngineUnresponsiveException(`Zano ${label} gave up after ${formatLimit(engineLimits.read)}`);
    });
    this.#ensureReadsAllowed();
    return answer;
  }

  /** Gives the empty text when the engine doesn't answer in time. */
  #control(call: EngineCall<string>, warning: string): Promise<string> {
    return withTimeLimit(this.#call(call), engineLimits.control, () => {
      AppLogger.w(warning);
      return '';
    });
  }

  #requireHandle(): number {
    this.#ensureReadsAllowed();
    const handle = this.#gate.handleOf(this);
    if (handle !== null) {
      return handle;
    }
    throw this.#hasOpened
      ? new EngineStoppedException()
      : new WalletClosedException('Wallet operation attempted before open()');
  }

  #ensureReadsAllowed(): void {
    if (this.#isClosing) {
      throw new WalletClosedException('Wallet operation attempted during teardown');
    }
  }

  /** A close that would wait behind parked calls stops the scan instead, which frees them. */
  async #resetForClose(timer: PhaseTimer): Promise<void> {
    AppLogger.w(
      `Zano closeWallet would wait behind ${this.#running.count} native call(s) parked in the engine; interrupting the scan (no-save reset) instead. Unsaved scan progress may be repeated.`,
    );
    try {
      await this.#gate.resetUnder(this, 'close under parked native calls');
      timer.lap('reset');
      AppLogger.i(`perf.close.worker reset ${timer.summary()}`);
    } catch (error) {
      const consequence = error instanceof EngineBusyException ? '' : '; engine marked dirty';
      AppLogger.w(`Zano scan interrupt for close failed (${errorType(error)})${consequence}`);
    }
  }
}

type EngineCall<T> = (calls: EngineLifecycleCalls, handle: number) => Promise<T>;
