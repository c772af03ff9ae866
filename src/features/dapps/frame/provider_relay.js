/**
 * What the pages of all chains but Zano are given first: the way to the wallet, and its events. It runs in the page, whose
 * own scripts may change all that they can reach; what is kept here they can't.
 *
 * @param {(name: string, ...values: unknown[]) => Promise<string>} callHandler
 * @param {{ token: string, handler: string, emitter: string }} names
 */
export function providerRelay(callHandler, { token, handler, emitter }) {
  const { parse, stringify } = JSON;
  let lastId = 0;

  /** @param {number} code @param {string} message @param {unknown} [data] */
  const rpcError = (code, message, data) => {
    const error = Object.assign(new Error(message), { name: 'ProviderRpcError', code });
    return data === undefined ? error : Object.assign(error, { data });
  };

  /** Gives the wallet's result. @param {string} method @param {unknown} [params] */
  const ask = async (method, params = []) => {
    lastId += 1;
    let payload;
    try {
      payload = stringify({ id: lastId, method, params });
    } catch {
      throw rpcError(-32602, 'Request parameters are not serializable');
    }
    let text;
    try {
      text = await callHandler(handler, token, payload);
    } catch (error) {
      throw rpcError(-32603, error instanceof Error ? error.message : `${error}`);
    }
    let answer;
    try {
      answer = parse(text);
    } catch {
      throw rpcError(-32603, 'Malformed bridge response');
    }
    const error = answer?.error;
    if (error) {
      const { code, data, message } = error;
      throw rpcError(
        typeof code === 'number' ? code : -32603,
        typeof message === 'string' ? message : 'Internal error',
        data,
      );
    }
    return answer?.result;
  };

  /**
   * The wallet's events come here, and to nobody who doesn't know the tab's token.
   *
   * @param {(event: string, payload: unknown) => boolean} take whether it knows this one
   */
  const receive = (take) => {
    /** @type {Record<string, unknown>} */ (/** @type {unknown} */ (window))[emitter] = (
      /** @type {unknown} */ given,
      /** @type {string} */ text,
    ) => {
      if (given !== token) {
        return false;
      }
      let message;
      try {
        message = parse(text);
      } catch {
        return false;
      }
      return typeof message?.event === 'string' && take(message.event, message.payload);
    };
    const { document } = window;
    // From now on the wallet tells this document of its account.
    const greet = () => callHandler(handler, token).catch(() => {});
    greet();
    // A window begins with an empty one, and the next of the same site can find the provider there already.
    window.addEventListener('DOMContentLoaded', () => document !== window.document && greet());
  };

  /** The page's own listeners. @param {string} complaint written when one of them throws */
  const newListeners = (complaint) => {
    /** @type {Map<unknown, ((payload: unknown) => void)[]>} */
    const lists = new Map();
    /** @param {unknown} event @param {unknown} listener */
    const add = (event, listener) => {
      if (typeof listener === 'function') {
        lists.set(event, [...(lists.get(event) ?? []), /** @type {(payload: unknown) => void} */ (listener)]);
      }
    };
    /** @param {unknown} event @param {unknown} listener */
    const remove = (event, listener) => {
      const list = [...(lists.get(event) ?? [])];
      const index = list.indexOf(/** @type {(payload: unknown) => void} */ (listener));
      if (index >= 0) {
        list.splice(index, 1);
        lists.set(event, list);
      }
    };
    /** @param {unknown} event @param {unknown} listener */
    const addOnce = (event, listener) => {
      if (typeof listener === 'function') {
        /** @param {unknown} payload */
        const once = (payload) => {
          remove(event, once);
          listener(payload);
        };
        add(event, once);
      }
    };
    /** All of one event, or all. @param {unknown} [event] */
    const clear = (event) => {
      if (event === undefined) {
        lists.clear();
      } else {
        lists.delete(event);
      }
    };
    return {
      add,
      remove,
      /** Gives it what pages call to listen. @template {object} Provider @param {Provider} provider */
      addMethods(provider) {
        /** @param {(event?: unknown, listener?: unknown) => void} change */
        const method = (change) => (/** @type {unknown} */ event, /** @type {unknown} */ listener) => {
          change(event, listener);
          return provider;
        };
        const [on, off] = [method(add), method(remove)];
        Object.assign(provider, {
          on,
          addListener: on,
          once: method(addOnce),
          removeListener: off,
          off,
          removeAllListeners: method(clear),
        });
      },
      /** @param {unknown} event @param {unknown} payload */
      emit(event, payload) {
        for (const listener of lists.get(event) ?? []) {
          try {
            listener(payload);
          } catch (error) {
            console.error(complaint, error);
          }
        }
      },
    };
  };

  /**
   * Puts it where pages look for it, and lets none put another one in its place.
   *
   * @param {string} key @param {object} provider @param {string} wallet who complains
   */
  const offer = (key, provider, wallet) => {
    try {
      Object.defineProperty(window, key, {
        enumerable: true,
        // Else a page that declares a variable of this name doesn't run at all.
        configurable: true,
        get: () => provider,
        // Libraries that put their own there must not fail on it, or the whole page would stop.
        set: () => console.warn(`${wallet}: window.${key} is read-only; assignment ignored`),
      });
    } catch {
      Object.assign(window, { [key]: provider });
    }
  };

  /** For pages without https, where the browser gives none. */
  const newUuid = () => {
    if (crypto.randomUUID) {
      return crypto.randomUUID();
    }
    const bytes = crypto.getRandomValues(new Uint8Array(16));
    bytes[6] = (Number(bytes[6]) & 0x0f) | 0x40;
    bytes[8] = (Number(bytes[8]) & 0x3f) | 0x80;
    const digits = Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
    return digits.replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');
  };

  /**
   * Tells libraries of the wallet, now and whenever they ask.
   *
   * @param {string} standard how the names of its events begin, such as "eip6963"
   * @param {object} provider @param {{ name: string, icon: string, rdns: string }} wallet
   */
  const announce = (standard, provider, { icon, name, rdns }) => {
    const detail = Object.freeze({ info: Object.freeze({ uuid: newUuid(), name, icon, rdns }), provider });
    const tell = () => window.dispatchEvent(new CustomEvent(`${standard}:announceProvider`, { detail }));
    window.addEventListener(`${standard}:requestProvider`, tell);
    tell();
  };

  /**
   * What pages call to ask.
   *
   * @param {(method: string, result: any) => void} hear gets each result before the page does
   */
  const newRequest = (hear) => async (/** @type {unknown} */ args) => {
    const { method, params } = /** @type {{ method?: unknown, params?: unknown }} */ (args ?? {});
    if (typeof args !== 'object' || typeof method !== 'string') {
      throw rpcError(-32600, 'Invalid request: expected {method, params}');
    }
    const result = await ask(method, params);
    hear(method, result);
    return result;
  };

  return { ask, rpcError, receive, newListeners, offer, announce, newRequest };
}
