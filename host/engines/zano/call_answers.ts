import { writeJson } from '#/core/utils/write_json';
import { describeError } from '../describe_error';
import { EngineRefusal } from '../engine_refusal';
import { waitOrAbort } from '../wait_or_abort';
import type { PracticeSettings } from './practice_settings';
import { WalletTurns } from './wallet_turns';

/** Turns what a call gives into the engine's reply text, with the delays and replies that a test asked for. */
export class CallAnswers {
  readonly #turns = new WalletTurns();
  readonly #settings: () => PracticeSettings;
  readonly #reportTrouble: (text: string) => void;

  constructor(settings: () => PracticeSettings, reportTrouble: (text: string) => void) {
    this.#settings = settings;
    this.#reportTrouble = reportTrouble;
  }

  /** Whatever the engine is busy with. */
  atOnce(call: string, work: () => object | Promise<object>): Promise<string> {
    return this.#write(() => this.#perform(call, work, this.#turns.signal));
  }

  /** When all earlier ones of this kind are answered. */
  inTurn(call: string, work: (reset: AbortSignal) => object | Promise<object>): Promise<string> {
    return this.#write(() => this.#turns.take((reset) => this.#perform(call, () => work(reset), reset)));
  }

  /** Frees the calls that wait. */
  reset(): void {
    this.#turns.reset();
  }

  async #perform(call: string, work: () => object | Promise<object>, reset: AbortSignal): Promise<string> {
    const { delays = {}, lostAnswers = {}, replies = {} } = this.#settings();
    try {
      if (Object.hasOwn(replies, call)) {
        return textOf(replies[call]);
      }
      const result = await work();
      return Object.hasOwn(lostAnswers, call) ? textOf(lostAnswers[call]) : writeJson({ result });
    } finally {
      await waitOrAbort(delays[call] ?? 0, reset);
    }
  }

  async #write(perform: () => Promise<string>): Promise<string> {
    try {
      return await perform();
    } catch (error) {
      if (error instanceof EngineRefusal) {
        return writeJson({ error: { code: -1, message: error.message } });
      }
      // An empty reply says that the engine failed, and leaves open what it has done.
      this.#reportTrouble(`goes on after ${describeError(error)}`);
      return '';
    }
  }
}

function textOf(reply: unknown): string {
  return typeof reply === 'string' ? reply : writeJson(reply);
}
