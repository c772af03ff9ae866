/**
 * Gives the page `window.tron` and `window.tronLink`, and `window.tronWeb` as soon as it knows an account: a TronWeb whose
 * signatures are the wallet's. Libraries for Tron look for each of them.
 *
 * @param {ReturnType<typeof import('../frame/provider_relay.js').providerRelay>} relay
 * @param {{ name: string, rdns: string, icon: string, chainId: string, node: string, eventServer: string, library: string }} values
 *   `library` is the name under which this script, and no other, finds what gives it TronWeb
 */
export function tronPage({ announce, ask, newListeners, newRequest, offer, receive }, values) {
  /** @typedef {{ hex: string | false, base58: string | false }} TronAddress */
  /** @typedef {(...values: any[]) => unknown} Sign */
  /** @typedef {{ ready?: boolean, defaultAddress: TronAddress, defaultPrivateKey: string | false, setAddress: (address: string) => void, trx: Record<string, Sign> }} TronWeb */
  const { chainId, eventServer, library, name, node } = values;
  const page = /** @type {Record<string, any>} */ (/** @type {unknown} */ (window));
  /** @type {(module: { exports: object }) => new (options: object) => TronWeb} */
  const loadTronWeb = page[library];
  delete page[library];
  if (page.tron?.isRivevirOvuvor) {
    return;
  }
  const { isArray } = Array;
  const { parse, stringify } = JSON;
  const listeners = newListeners('tron listener threw');
  /** @type {string | null} */
  let account = null;
  /** @type {TronWeb | null} */
  let ownWeb = null;

  /** Its own functions sign with keys that the page brings along. That of the wallet never comes here. @param {TronWeb} web */
  const redirectSigning = (web) => {
    const { trx } = web;
    /**
     * @param {readonly string[]} names
     * @param {number} place of the page's own key among what the function takes
     * @param {Sign} askWallet
     */
    const redirect = (names, place, askWallet) => {
      const [first = ''] = names;
      const own = /** @type {Sign} */ (trx[first]);
      /** @type {Sign} */
      const sign = async (...given) =>
        (given[place] ?? web.defaultPrivateKey) ? own.apply(trx, given) : askWallet(...given);
      for (const alias of names) {
        trx[alias] = sign;
      }
    };
    redirect(
      ['sign', 'signTransaction', 'signMessage'],
      1,
      async (transaction, _key, _header, isMultisig) => {
        if (typeof transaction === 'string') {
          return ask('tron_signMessage', [transaction]);
        }
        if (typeof transaction !== 'object' || transaction === null || isArray(transaction)) {
          throw new Error('Invalid transaction provided');
        }
        if (isMultisig) {
          return ask('tron_multiSign', [transaction]);
        }
        if (transaction.signature?.length > 0) {
          throw new Error('Transaction is already signed');
        }
        // As it is now: what the page changes in it meanwhile isn't signed.
        const signed = parse(stringify(transaction));
        signed.signature = [await ask('tron_signTransaction', [signed])];
        return signed;
      },
    );
    redirect(['multiSign'], 1, (transaction, _key, permissionId = 0) =>
      ask('tron_multiSign', [transaction, permissionId]),
    );
    redirect(['signMessageV2'], 1, (message) =>
      ask('tron_signMessageV2', [
        typeof message === 'object' && typeof message?.length === 'number' ? Array.from(message) : message,
      ]),
    );
    redirect(['_signTypedData', 'signTypedData'], 3, (domain, types, value) =>
      ask('tron_signTypedData', [domain, types, value]),
    );
  };

  /** False when the library fails. @param {string} address */
  const webOf = (address) => {
    try {
      if (!ownWeb) {
        const TronWeb = loadTronWeb({ exports: {} });
        const web = new TronWeb({ fullHost: node, eventServer });
        redirectSigning(web);
        ownWeb = web;
      }
      ownWeb.setAddress(address);
      ownWeb.ready = true;
      return ownWeb;
    } catch (error) {
      console.error(`${name}: TronWeb could not be set up`, error);
      return false;
    }
  };

  /** For pages that know these messages and no events. @param {string} action @param {object} [data] */
  const post = (action, data) => {
    try {
      window.postMessage({ message: { action, data, isTronLink: true }, isTronLink: true }, '*');
    } catch {
      // The page has taken it away.
    }
  };

  /** Accounts come by answers and by events. Pages hear of each change once. @param {unknown} list */
  const takeAccounts = (list) => {
    if (!isArray(list)) {
      return;
    }
    const [first] = list;
    const next = typeof first === 'string' && first !== '' ? first : null;
    if (next === account) {
      return;
    }
    const hadNone = account === null;
    account = next;
    const tronWeb = next === null ? false : webOf(next);
    if (next === null && ownWeb) {
      Object.assign(ownWeb, { defaultAddress: { hex: false, base58: false }, ready: false });
    }
    Object.assign(provider, { tronWeb });
    Object.assign(link, { tronWeb, ready: Boolean(tronWeb) });
    listeners.emit('accountsChanged', next === null ? [] : [next]);
    const address = next ?? false;
    post('setAccount', { address });
    post('accountsChanged', { address });
    if (hadNone || next === null) {
      post(hadNone ? 'connect' : 'disconnect');
    }
  };

  const request = newRequest((method, result) => {
    if (/^(?:eth|tron)_(?:requestAccounts|accounts)$/.test(method)) {
      takeAccounts(result);
    }
  });

  const provider = {
    isRivevirOvuvor: true,
    // No claim of identity: libraries take a provider without it for one that isn't there.
    isTronLink: true,
    tronWeb: /** @type {TronWeb | false} */ (false),
    request,
  };
  listeners.addMethods(provider);

  const link = {
    isRivevirOvuvor: true,
    isTronLink: true,
    ready: false,
    tronWeb: /** @type {TronWeb | false} */ (false),
    /** The way of older pages: connecting never fails, it answers with a code of its own. @param {any} args */
    async request(args) {
      if (args?.method !== 'tron_requestAccounts') {
        return request(args);
      }
      try {
        await request(args);
        return { code: 200, message: 'User allowed the request.' };
      } catch (error) {
        switch (/** @type {{ code?: unknown }} */ (error).code) {
          case 4001:
            return { code: 4001, message: 'User rejected the request.' };
          case -32002:
            return { code: 4000, message: 'A connection request from this site is already open.' };
          default:
            return ''; // As for a wallet that is locked.
        }
      }
    },
  };

  offer('tron', provider, name);
  offer('tronLink', link, name);
  /** Many pages bring their own, and use the wallet's when there is one. @type {unknown} */
  let pageWeb;
  try {
    Object.defineProperty(window, 'tronWeb', {
      enumerable: true,
      configurable: true,
      get: () => provider.tronWeb || pageWeb,
      set: (value) => {
        pageWeb = value;
      },
    });
  } catch {
    // Then it stays the page's.
  }

  announce('TIP6963', provider, values);

  receive((event, payload) => {
    if (event === 'accountsChanged') {
      takeAccounts(payload);
      return true;
    }
    if (event === 'disconnect') {
      takeAccounts([]);
    }
    listeners.emit(event, payload);
    return true;
  });
  window.dispatchEvent(new Event('tronLink#initialized'));
  const servers = { fullNode: node, solidityNode: node, eventServer, chain: '_', chainId };
  post('setNode', { node: servers, connectNode: servers });
  setTimeout(() => listeners.emit('connect', { chainId }));
}
