/**
 * Gives the page `window.zano`, by the events of the browser extension for Zano wallets: pages that were written for that
 * find the same here.
 *
 * @param {(name: string, ...values: unknown[]) => Promise<string>} callHandler
 * @param {string} token
 */
export function companionPage(callHandler, token) {
  const page = /** @type {{ zano?: object }} */ (window);
  if (page.zano) {
    return;
  }
  const { parse, rawJSON, stringify } = /** @type {any} */ (JSON);
  const handlerName = 'zanoCompanionRequest';
  const letters = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz';
  /** The browser fires longer timers at once. */
  const longestTimeout = 2 ** 31 - 1;

  /**
   * Integers of any size keep all their digits, whatever a page has made of `BigInt`.
   *
   * @param {unknown} detail
   */
  const write = (detail) =>
    stringify(
      detail,
      /** @this {Record<string, unknown>} @param {string} key @param {unknown} value */
      function (key, value) {
        const own = this[key];
        return typeof own === 'bigint' ? rawJSON(`${own}`) : value;
      },
    );
  /** The same on the way back. @param {string} text */
  const read = (text) =>
    parse(
      text,
      (
        /** @type {string} */ _,
        /** @type {unknown} */ value,
        /** @type {{ source: string }} */ { source },
      ) =>
        typeof value === 'number' && !Number.isSafeInteger(value) && /^-?\d+$/.test(source)
          ? BigInt(source)
          : value,
    );

  /** @param {unknown} detail */
  const ask = async (detail) => {
    let payload;
    try {
      payload = write(detail);
    } catch {
      return { error: 'Unserializable request' };
    }
    let answer;
    try {
      answer = await callHandler(handlerName, token, payload);
    } catch (error) {
      return { error: error instanceof Error ? error.message : `${error}` };
    }
    try {
      return read(answer);
    } catch {
      return { error: 'Malformed bridge response' };
    }
  };

  /** @param {Event} event */
  const onRequest = async (event) => {
    const { detail } = /** @type {CustomEvent} */ (event);
    const listenerId = detail?.listenerID;
    const answer = await ask(detail);
    document.dispatchEvent(new CustomEvent(`zano_response_${listenerId}`, { detail: answer }));
  };
  document.addEventListener('zano_request', onRequest);

  page.zano = {
    /** @param {string} method @param {object} [params] @param {number | null} [timeout] in milliseconds */
    request(method, params, timeout) {
      const random = () => letters[Math.floor(Math.random() * letters.length)];
      const listenerID = Array.from({ length: 16 }, random).join('');
      const limit = typeof timeout === 'number' ? timeout : null;
      return new Promise((resolve, reject) => {
        const name = `zano_response_${listenerID}`;
        /** @type {ReturnType<typeof setTimeout> | undefined} */
        let timer;
        /** @param {Event} event */
        const onAnswer = (event) => {
          clearTimeout(timer);
          resolve(/** @type {CustomEvent} */ (event).detail);
        };
        document.addEventListener(name, onAnswer, { once: true });
        if (limit && limit > 0 && limit <= longestTimeout) {
          timer = setTimeout(() => {
            document.removeEventListener(name, onAnswer);
            reject(new Error('Request timeout exceeded'));
          }, limit);
        }
        const own = typeof params === 'object' ? params : {};
        const detail = { method, listenerID, timeout: limit, ...own };
        // A page that writes itself anew has taken it away, and a window's next document never had it. It is never there twice.
        document.addEventListener('zano_request', onRequest);
        document.dispatchEvent(new CustomEvent('zano_request', { detail }));
      });
    },
  };
}
