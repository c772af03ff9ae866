/**
 * Gives the page `window.ethereum`, and tells it of this wallet as EIP-6963 has it: libraries for Ethereum look for both.
 *
 * @param {ReturnType<typeof import('../frame/provider_relay.js').providerRelay>} relay
 * @param {{ name: string, rdns: string, icon: string, chainId: string, networkVersion: string }} values
 */
export function ethereumPage({ announce, newListeners, newRequest, offer, receive, rpcError }, values) {
  const { chainId, name, networkVersion } = values;
  const page = /** @type {{ ethereum?: { isRivevirOvuvor?: boolean } }} */ (/** @type {unknown} */ (window));
  if (page.ethereum?.isRivevirOvuvor) {
    return;
  }
  const { isArray } = Array;
  const listeners = newListeners('ethereum listener threw');
  /** @type {unknown[]} */
  let accounts = [];

  /** Accounts come by answers and by events. Pages hear of each change once: some answer an empty list by asking for it. */
  const takeAccounts = (/** @type {unknown} */ list) => {
    if (!isArray(list)) {
      return;
    }
    const isSame =
      list.length === accounts.length &&
      list.every((account, index) => `${account}`.toLowerCase() === `${accounts[index]}`.toLowerCase());
    if (!isSame) {
      accounts = [...list];
      provider.selectedAddress = accounts[0] ?? null;
      listeners.emit('accountsChanged', [...list]);
    }
  };

  const request = newRequest((method, result) => {
    if (method === 'eth_requestAccounts' || method === 'eth_accounts') {
      takeAccounts(result);
    }
  });

  /** @typedef {{ id?: unknown, method?: unknown, params?: unknown }} Payload */
  /** @param {Payload | null | undefined} payload @param {unknown} result */
  const answerTo = (payload, result) => ({ id: payload?.id, jsonrpc: '2.0', result });
  /** The way of older pages. @param {Payload | Payload[] | null | undefined} payload @returns {Promise<unknown>} */
  const sendPayload = async (payload) => {
    if (isArray(payload)) {
      return Promise.all(payload.map(sendPayload));
    }
    if (typeof payload?.method !== 'string') {
      throw rpcError(-32600, 'Invalid request');
    }
    return answerTo(payload, await request({ method: payload.method, params: payload.params }));
  };
  /** @param {Payload | Payload[]} payload @param {(error: unknown, result: unknown) => void} callback */
  const sendAsync = (payload, callback) => {
    sendPayload(payload).then(
      (result) => callback(null, result),
      (error) => callback(error, null),
    );
  };
  /** What the page knows already. @param {Payload} payload */
  const sendAtOnce = (payload) => {
    switch (payload?.method) {
      case 'eth_accounts':
        return answerTo(payload, [...accounts]);
      case 'eth_coinbase':
        return answerTo(payload, provider.selectedAddress);
      case 'eth_chainId':
        return answerTo(payload, provider.chainId);
      case 'net_version':
        return answerTo(payload, networkVersion);
      default:
        throw rpcError(
          -32601,
          'Synchronous send supports only eth_accounts, eth_coinbase, eth_chainId and net_version',
        );
    }
  };

  const provider = {
    isRivevirOvuvor: true,
    // No claim of identity: common connectors take a provider without it for one that isn't there.
    isMetaMask: true,
    _metamask: { isUnlocked: async () => true },
    chainId,
    networkVersion,
    selectedAddress: /** @type {unknown} */ (null),
    isConnected: () => true,
    request,
    enable: () => request({ method: 'eth_requestAccounts' }),
    sendAsync,
    /** @param {any} first @param {any} [second] */
    send(first, second) {
      if (typeof first === 'string') {
        return request({ method: first, params: second });
      }
      return typeof second === 'function' ? sendAsync(first, second) : sendAtOnce(first);
    },
  };
  listeners.addMethods(provider);
  offer('ethereum', provider, name);

  announce('eip6963', provider, values);
  window.dispatchEvent(new Event('ethereum#initialized'));

  receive((event, payload) => {
    if (event === 'accountsChanged') {
      takeAccounts(payload);
      return true;
    }
    if (event === 'chainChanged' && typeof payload === 'string') {
      provider.chainId = payload;
    }
    listeners.emit(event, payload);
    return true;
  });
  setTimeout(() => listeners.emit('connect', { chainId }));
}
