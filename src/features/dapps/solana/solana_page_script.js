/**
 * Offers the wallet to the page as the Wallet Standard has it: libraries for Solana find every wallet by that.
 *
 * @param {ReturnType<typeof import('../frame/provider_relay.js').providerRelay>} relay
 * @param {{ name: string, icon: string, chain: string, signInFields: readonly string[] }} values
 */
export function solanaPage({ ask, rpcError, receive, newListeners }, { name, icon, chain, signInFields }) {
  /** @typedef {{ readonly address: string, readonly publicKey: Uint8Array, readonly chains: string[], readonly features: string[] }} Account */
  /** @typedef {{ account?: { address?: unknown }, chain?: unknown, transaction?: unknown, message?: unknown }} Input */
  const page = /** @type {Record<string, unknown>} */ (/** @type {unknown} */ (window));
  if (typeof page.__twSolanaEmit === 'function') {
    return;
  }
  const letters = '123456789ABCDEFGHJKLMNPQRSTUVWXYZabcdefghijkmnopqrstuvwxyz';
  const signingFeatures = [
    'solana:signAndSendTransaction',
    'solana:signTransaction',
    'solana:signMessage',
    'solana:signIn',
  ];
  const listeners = newListeners('Solana wallet listener threw');
  /** The same object as long as the address stays: pages compare accounts by identity. @type {Account | null} */
  let account = null;

  /** @param {string} message */
  const invalid = (message) => rpcError(-32602, message);
  const malformed = () => rpcError(-32603, 'Malformed bridge response');

  /** Null for what isn't base58. @param {string} text */
  const fromBase58 = (text) => {
    /** The lowest one first. @type {number[]} */
    const bytes = [];
    for (const letter of text) {
      let carry = letters.indexOf(letter);
      if (carry < 0) {
        return null;
      }
      for (const [place, byte] of bytes.entries()) {
        carry += byte * 58;
        bytes[place] = carry % 256;
        carry = Math.floor(carry / 256);
      }
      if (carry > 0) {
        bytes.push(carry);
      }
    }
    const zeros = /^1*/.exec(text)?.[0].length ?? 0;
    return Uint8Array.from([...bytes, ...Array(zeros).fill(0)].reverse());
  };
  /** @param {Uint8Array} bytes */
  const toBase64 = (bytes) => btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join(''));
  /** @param {unknown} text */
  const fromBase64 = (text) => {
    try {
      if (typeof text === 'string') {
        return Uint8Array.from(atob(text), (letter) => letter.charCodeAt(0));
      }
    } catch {
      // The same as no text.
    }
    throw malformed();
  };
  /** @param {unknown} text */
  const signatureOf = (text) => {
    const bytes = typeof text === 'string' ? fromBase58(text) : null;
    if (bytes?.length !== 64) {
      throw malformed();
    }
    return bytes;
  };
  /** A copy of what pages take for bytes. @param {unknown} value */
  const bytesOf = (value) => {
    const list = /** @type {ArrayLike<unknown>} */ (Object(value));
    const bytes = [];
    if (typeof list.length !== 'number') {
      throw invalid('Expected bytes');
    }
    for (let place = 0; place < list.length; place += 1) {
      const byte = list[place];
      if (typeof byte !== 'number' || !(byte >= 0 && byte <= 255)) {
        throw invalid('Expected bytes');
      }
      bytes.push(byte);
    }
    return Uint8Array.from(bytes);
  };

  const accounts = () => (account ? [account] : []);
  /** The one place where the account changes; pages hear of real changes only. @param {unknown} addresses */
  const update = (addresses) => {
    if (!Array.isArray(addresses)) {
      return;
    }
    const [first] = addresses;
    const address = typeof first === 'string' && first !== '' ? first : null;
    if (address === (account?.address ?? null)) {
      return;
    }
    const key = address === null ? null : fromBase58(address);
    if (address !== null && key?.length !== 32) {
      return;
    }
    account =
      address === null || key === null
        ? null
        : Object.freeze({
            address,
            get publicKey() {
              return key.slice();
            },
            get chains() {
              return [chain];
            },
            get features() {
              return [...signingFeatures];
            },
          });
    listeners.emit('change', { accounts: accounts() });
  };

  /** What all inputs of one call have in common. @param {Input[]} inputs */
  const targetOf = (inputs) => {
    const [first] = inputs;
    if (!first) {
      throw invalid('Nothing to sign');
    }
    if (inputs.some((input) => typeof input?.account?.address !== 'string')) {
      throw invalid('No account given');
    }
    const address = first.account?.address;
    if (inputs.some((input) => input.account?.address !== address || input.chain !== first.chain)) {
      throw invalid('Every input must name the same account and chain');
    }
    return { address, chain: typeof first.chain === 'string' ? first.chain : null };
  };

  /** Only what belongs into a sign-in leaves the page. @param {Record<string, unknown>} input */
  const signInOf = (input) => {
    /** @type {Record<string, unknown>} */
    const fields = {};
    for (const field of signInFields) {
      const value = input[field] ?? null;
      if (value !== null && typeof value !== 'string') {
        throw invalid(`${field} must be a string`);
      }
      if (value !== null) {
        fields[field] = value;
      }
    }
    const resources = input.resources ?? null;
    if (resources !== null) {
      if (!Array.isArray(resources)) {
        throw invalid('resources must be a list');
      }
      if (resources.some((resource) => typeof resource !== 'string')) {
        throw invalid('resources must be strings');
      }
      fields.resources = [...resources];
    }
    return fields;
  };

  /** @type {readonly ['legacy', 0]} */
  const versions = ['legacy', 0];
  const calls = {
    'standard:connect': {
      /** @param {{ silent?: boolean }} [input] */
      async connect(input) {
        update(await ask(input?.silent ? 'solana_accounts' : 'solana_requestAccounts'));
        return { accounts: accounts() };
      },
    },
    'standard:disconnect': {
      async disconnect() {
        // Whatever the wallet says, the page has left it.
        await ask('solana_disconnect').catch(() => {});
        update([]);
      },
    },
    'standard:events': {
      /** @param {string} event @param {(payload: unknown) => void} listener */
      on(event, listener) {
        if (event !== 'change' || typeof listener !== 'function') {
          return () => {};
        }
        /** One of its own for each call, though the page may give the same function twice. @param {unknown} payload */
        const entry = (payload) => listener(payload);
        listeners.add(event, entry);
        return () => listeners.remove(event, entry);
      },
    },
    'solana:signAndSendTransaction': {
      supportedTransactionVersions: versions,
      /** @param {Input[]} inputs */
      async signAndSendTransaction(...inputs) {
        const target = targetOf(inputs);
        if (inputs.length > 1) {
          throw invalid('Send one transaction at a time');
        }
        const transaction = toBase64(bytesOf(inputs[0]?.transaction));
        const answer = await ask('solana_signAndSendTransaction', { transaction, ...target });
        return [{ signature: signatureOf(answer?.signature) }];
      },
    },
    'solana:signTransaction': {
      supportedTransactionVersions: versions,
      /** @param {Input[]} inputs */
      async signTransaction(...inputs) {
        const target = targetOf(inputs);
        const transactions = inputs.map(({ transaction }) => toBase64(bytesOf(transaction)));
        const [transaction] = transactions;
        const answer =
          transactions.length === 1
            ? await ask('solana_signTransaction', { transaction, ...target })
            : await ask('solana_signAllTransactions', { transactions, ...target });
        const signed = transactions.length === 1 ? [answer?.transaction] : answer?.transactions;
        if (!Array.isArray(signed) || signed.length !== transactions.length) {
          throw malformed();
        }
        return signed.map((text) => ({ signedTransaction: fromBase64(text) }));
      },
    },
    'solana:signMessage': {
      /** @param {Input[]} inputs */
      async signMessage(...inputs) {
        const { address } = targetOf(inputs);
        if (inputs.length > 1) {
          throw invalid('Sign one message at a time');
        }
        const signedMessage = bytesOf(inputs[0]?.message);
        const answer = await ask('solana_signMessage', { message: toBase64(signedMessage), address });
        return [{ signedMessage, signature: signatureOf(answer?.signature), signatureType: 'ed25519' }];
      },
    },
    'solana:signIn': {
      /** @param {Record<string, unknown>[]} inputs */
      async signIn(...inputs) {
        if (inputs.length > 1) {
          throw invalid('Sign in one at a time');
        }
        const answer = await ask('solana_signIn', { input: signInOf(inputs[0] ?? {}) });
        const signedMessage = fromBase64(answer?.signedMessage);
        const signature = signatureOf(answer?.signature);
        // Whoever signs in is connected.
        update([answer.address]);
        if (!account || account.address !== answer.address) {
          throw malformed();
        }
        return [{ account, signedMessage, signature, signatureType: 'ed25519' }];
      },
    },
  };
  const features = Object.freeze(
    Object.fromEntries(
      Object.entries(calls).map(([feature, members]) => [
        feature,
        Object.freeze({ version: '1.0.0', ...members }),
      ]),
    ),
  );
  const wallet = Object.freeze({
    version: '1.0.0',
    name,
    icon,
    get chains() {
      return [chain];
    },
    features,
    get accounts() {
      return accounts();
    },
  });

  /** @param {{ register?: (wallet: object) => void }} [wallets] the page's list */
  const register = (wallets) => {
    try {
      wallets?.register?.(wallet);
    } catch (error) {
      console.error(`${name}: Wallet Standard registration failed`, error);
    }
  };
  dispatchEvent(new CustomEvent('wallet-standard:register-wallet', { detail: register }));
  addEventListener('wallet-standard:app-ready', (event) =>
    register(/** @type {CustomEvent} */ (event).detail),
  );

  receive((event, payload) => {
    if (event === 'accountsChanged') {
      update(payload);
      return true;
    }
    if (event === 'disconnect') {
      update([]);
      return true;
    }
    return false;
  });
}
