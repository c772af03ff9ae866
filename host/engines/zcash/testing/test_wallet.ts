/*
 * Wraps an engine so that a test can open an account, scan and pay with single calls, while the
 * engine's events gather in `progress` and `mempool`. `open` has to come first: it selects the
 * account and fills in the addresses, which are empty strings until then. A payment goes through
 * prepare, sign, broadcast and storePending in this order, and a refusal on the way is thrown as
 * an error.
 */
import { parseZcashAddress } from '#/core/address/codecs/parse_zcash_address';
import { deriveZcashAccount } from '#/core/wallet/zcash/keys/derive_zcash_account';
import type { ZcashApi } from '#/core/wallet/zcash/zcash_api';
import type { ZcashMempoolMessage, ZcashPayment, ZcashPlan } from '#/platform/engines/zcash_calls';

/**
 * Eleven times the same word and a last one that makes the checksum fit: the twelve-word phrase
 * well known from BIP39 examples. Wallets differ by their account index alone.
 */
const phrase = `${'abandon '.repeat(11)}about`;

/** Drives an engine as the app's wallet does, one step at a time. */
export class TestWallet {
  readonly engine: ZcashApi;
  readonly #accountIndex: number;
  readonly progress: number[] = [];
  readonly mempool: ZcashMempoolMessage[] = [];
  unified = '';
  sapling = '';
  transparent = '';

  constructor(engine: ZcashApi, accountIndex: number) {
    this.engine = engine;
    this.#accountIndex = accountIndex;
    engine.onEvent((name, value) => {
      if (name === 'progress') {
        this.progress.push(value as number);
      } else {
        // Whatever is not progress is taken for a message of the mempool.
        this.mempool.push(value as ZcashMempoolMessage);
      }
    });
  }

  async open(path: string, birthHeight?: number): Promise<void> {
    const { engine } = this;
    const account = { phrase, passphrase: '', accountIndex: this.#accountIndex };
    await engine.call('openDatabase', path, 'password');
    if ((await engine.call('accounts')).length === 0) {
      // Without a height the account begins 100 blocks below the tip, which keeps the first scan
      // short: 2,999,900 for a tip of 3,000,000. A file that has an account already keeps its own
      // height.
      const birthday = birthHeight ?? (await engine.call('chainHeight')) - 100;
      await engine.call('createAccount', { ...account, name: 'Test', birthHeight: birthday });
    }
    await engine.call('selectAccount', 1);
    // The addresses are derived here from the phrase, not asked of the engine.
    const { unifiedAddress } = await deriveZcashAccount({ ...account, mnemonic: phrase });
    const { sapling, transparent } = parseZcashAddress(unifiedAddress)?.receivers ?? {};
    Object.assign(this, { unified: unifiedAddress, sapling, transparent });
  }

  async sync(): Promise<void> {
    await this.engine.call('scan', await this.engine.call('chainHeight'));
  }

  /** Out of all pools, unless others are asked for. */
  async prepare(
    payment: Partial<ZcashPayment> & Pick<ZcashPayment, 'address' | 'amount'>,
  ): Promise<ZcashPlan> {
    // The payment is spread last, so what the caller gives replaces these defaults.
    const order = { memo: null, sourcePools: 15, isFeeFromAmount: false, ...payment };
    const answer = await this.engine.call('prepare', order);
    if ('kind' in answer) {
      throw new Error(answer.reason);
    }
    return answer;
  }

  /** Gives the transaction's id. */
  async send(payment: Parameters<TestWallet['prepare']>[0]): Promise<string> {
    const { expiryHeight, id } = await this.prepare(payment);
    const { raw, txid } = await this.engine.call('sign', id);
    const answer = await this.engine.call('broadcast', expiryHeight, raw);
    if (answer.outcome !== 'accepted') {
      throw new Error(answer.reason);
    }
    // Comes after the check, so a transaction that was refused is not stored as pending.
    await this.engine.call('storePending', expiryHeight, txid);
    return txid;
  }
}
