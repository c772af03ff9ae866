import {
  ElectrumCutOffException,
  ElectrumRpcException,
  ElectrumSessionException,
} from './electrum_exceptions';

/** Public servers end the connection when there are more in one array. */
const longestArray = 20;
/** So many requests may wait for their answers, over all arrays. */
const mostUnderWay = 100;

const complaintOfSize = /too (large|big|long|many)|exceed/i;

/**
 * Asks much at once, in arrays as long as the server takes them. Servers don't tell their limits, so the arrays get
 * shorter after each one that was too much, down to single requests.
 */
export class ElectrumBatches<Call> {
  readonly #send: (calls: readonly Call[]) => Promise<unknown[]>;
  #longest = longestArray;

  constructor(send: (calls: readonly Call[]) => Promise<unknown[]>) {
    this.#send = send;
  }

  /** The results in the order of the calls. */
  async ask(calls: readonly Call[]): Promise<unknown[]> {
    const results: unknown[] = calls.map(() => null);
    const waiting = [...calls.entries()];
    const askOn = async () => {
      while (waiting.length > 0) {
        const length = Math.min(this.#longest, calls.length);
        const taken = waiting.splice(0, length);
        try {
          const answers = await this.#send(taken.map(([, call]) => call));
          taken.forEach(([place], index) => {
            results[place] = answers[index];
          });
        } catch (error) {
          if (length === 1 || !mayBeTooMuch(error)) {
            waiting.length = 0;
            throw error;
          }
          // Several fail together when the connection ends, and count once.
          this.#longest = Math.min(this.#longest, Math.ceil(length / 2));
          waiting.unshift(...taken);
        }
      }
    };
    const arrays = Math.ceil(mostUnderWay / this.#longest);
    await Promise.all(Array.from({ length: arrays }, askOn));
    return results;
  }
}

function mayBeTooMuch(error: unknown): boolean {
  return (
    error instanceof ElectrumCutOffException ||
    error instanceof ElectrumSessionException ||
    (error instanceof ElectrumRpcException && complaintOfSize.test(error.message))
  );
}
