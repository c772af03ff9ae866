import { writeJson } from '#/core/utils/write_json';
import type { RpcMethods } from '../servers/json_rpc';

interface Subscription {
  readonly method: string;
  readonly params: readonly unknown[];
  readonly lastAnswer: string;
}

/** What one client wants to hear of. Whoever asks a method for news once is told when its answer changes. */
export class ElectrumSubscriptions {
  readonly #methods: RpcMethods;
  readonly #byRequest = new Map<string, Subscription>();

  constructor(methods: RpcMethods) {
    this.#methods = methods;
  }

  /** The methods, as this client calls them. */
  get methods(): RpcMethods {
    const names = Object.keys(this.#methods).filter((name) => /^blockchain\..*\.subscribe$/.test(name));
    const noted = names.map((method) => [
      method,
      (params: unknown) => {
        const answer = this.#methods[method]?.(params);
        const list = Array.isArray(params) ? params : [];
        this.#note({ method, params: list, lastAnswer: writeJson(answer) });
        return answer;
      },
    ]);
    return { ...this.#methods, ...Object.fromEntries(noted) };
  }

  /** Each method whose answer is another one by now, with what its subscribers are told. */
  takeNews(): { method: string; params: readonly unknown[] }[] {
    return [...this.#byRequest.values()].flatMap(({ method, params, lastAnswer }) => {
      const answer = this.#methods[method]?.(params);
      if (writeJson(answer) === lastAnswer) {
        return [];
      }
      this.#note({ method, params, lastAnswer: writeJson(answer) });
      return [{ method, params: [...params, answer] }];
    });
  }

  #note(subscription: Subscription): void {
    this.#byRequest.set(writeJson([subscription.method, ...subscription.params]), subscription);
  }
}
