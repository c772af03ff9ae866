import { bytesToHex } from '@noble/hashes/utils.js';
import { isValidTronAddress } from '../../address/codecs/tron_address';
import { AppException, NetworkException } from '../../error/exceptions';
import { TransactionException } from '../../error/transaction_errors';
import { AppLogger } from '../../utils/logger';
import { erc20MetadataFrom } from '../accounts/abi_answers';
import { erc20DecimalsCallData, erc20NameCallData, erc20SymbolCallData } from '../accounts/erc20_call_data';
import { callOnce } from '../payments/call_once';
import { newPayment } from '../payments/payment_file';
import { withTerms } from '../payments/payment_under_way';
import { notAToken, type TokenContractInfo } from '../token_contract_info';
import { estimateTronCallsCost, type TronPlannedCall } from './estimate_tron_calls_cost';
import { quoteTronDappTransaction } from './quote_tron_dapp_transaction';
import { stageTronCall, type TronCallOrder } from './stage_tron_call';
import { bare } from './trc20_call_data';
import { readTrc10Balance } from './tron_account_state';
import { constantCall, type TronConstantCall, type TronContractCall } from './tron_constant_call';
import type { TronFeeQuote } from './tron_fee_quote';
import { contractStep, withTransportRetry } from './tron_node_steps';
import type { TronPaymentParts } from './tron_payment_parts';
import { readTronContract } from './tron_prices';
import { TronRpcException } from './tron_rpc_exception';
import { type TronLocalRow, type TronSends, tronRowOf } from './tron_sends';
import { type TronRawTransaction, tronTransactionId } from './tron_transaction';

/** The chain forgets the block that a transaction names after 65,536 further ones, whenever it says that it expires. */
const longestLifeMs = 3 * 86_400_000;

export interface TronDappOrder {
  /** All of this belongs to the same transaction. */
  readonly rawBytes: Uint8Array;
  readonly expirationMs: number;
  readonly quote: TronFeeQuote;
  readonly row: TronLocalRow;
  /** What it does. Equal for two that differ in nothing but their time. */
  readonly pageOrder: string;
  /** What it pays, see `orderOf`. Left out: it isn't known to pay anybody. */
  readonly order?: string;
}

/** "open": it can still arrive. */
export type TronEarlierFate = 'open' | 'landed';

interface TronContractsParts extends TronPaymentParts {
  readonly sends: TronSends;
}

/** What a wallet does with contracts, for swaps and for web pages. */
export class TronContracts {
  readonly #parts: TronContractsParts;

  constructor(parts: TronContractsParts) {
    this.#parts = parts;
  }

  /** Also gives the answer of a contract that refuses. */
  async read(question: Omit<TronContractCall, 'callValue'>): Promise<TronConstantCall> {
    const { access } = this.#parts;
    const { base58: owner } = access.account();
    return contractStep(access, async () =>
      constantCall(await access.rpc(), owner, { ...question, callValue: 0n }),
    );
  }

  /** Gives the transaction's id as soon as the network has the call. */
  async call(order: TronCallOrder): Promise<string> {
    const { access, clock, sends } = this.#parts;
    access.account();
    const { bill, callValue = 0n, contract, data, paysFor, until } = order;
    const call = { ...order, callValue: callValue > 0n ? callValue : 0n };
    const key = withTerms(`call ${contract} ${data} ${call.callValue}`, { bill, paysFor });
    return callOnce({ clock, payments: sends.payments }, key, async () => {
      const stage = () => contractStep(access, () => stageTronCall(this.#parts, call));
      return (await sends.prepare({ order: key, until }, stage)).commit();
    });
  }

  async trxBalance(): Promise<bigint> {
    const { access, balances } = this.#parts;
    const { base58: address } = access.account();
    const read = async () => balances.readAccount(await access.rpc(), address);
    return (await contractStep(access, read)).balanceSun;
  }

  trc10Balance(number: string): Promise<bigint> {
    const { access } = this.#parts;
    const { base58: address } = access.account();
    return contractStep(access, async () => readTrc10Balance(await access.rpc(), address, number));
  }

  estimateCallsCost(calls: readonly TronPlannedCall[]): Promise<bigint> {
    return contractStep(this.#parts.access, () => estimateTronCallsCost(this.#parts, calls));
  }

  async describeToken(text: string): Promise<TokenContractInfo> {
    const { access } = this.#parts;
    const contract = text.trim();
    if (!isValidTronAddress(contract)) {
      throw new TransactionException('That is not a valid TRON address');
    }
    const { base58: owner } = access.account();
    try {
      return await withTransportRetry(access, () => this.#describe(owner, contract));
    } catch (error) {
      if (error instanceof AppException && !(error instanceof NetworkException)) {
        throw error;
      }
      const isWorded = error instanceof NetworkException || error instanceof TronRpcException;
      throw new TransactionException(`Could not look up the contract: ${isWorded ? error.message : error}`);
    }
  }

  async quoteDappTransaction(raw: TronRawTransaction): Promise<TronFeeQuote> {
    try {
      return await withTransportRetry(this.#parts.access, () => quoteTronDappTransaction(this.#parts, raw));
    } catch (error) {
      throw error instanceof TronRpcException
        ? new TransactionException(`The TRON node couldn't price this transaction: ${error.message}`)
        : error;
    }
  }

  /**
   * What became of a transaction that did the same and was signed for a page before. A page that has lost the answer asks
   * for another signature, and both can arrive. Null: there was none, or it has come to nothing.
   */
  async earlierForPage({
    pageOrder,
    rawBytes,
  }: Pick<TronDappOrder, 'pageOrder' | 'rawBytes'>): Promise<TronEarlierFate | null> {
    const { payments } = this.#parts.sends;
    const txId = tronTransactionId(rawBytes);
    const earlier = () =>
      payments.all.filter((one) => one.pageOrder === pageOrder && one.txId !== txId && one.fate !== 'failed');
    if (earlier().length === 0) {
      return null;
    }
    await payments.refresh();
    const fates = earlier().map(({ fate }) => fate);
    return fates.includes('open') ? 'open' : fates.length > 0 ? 'landed' : null;
  }

  /** Gives the signature in hexadecimal. The page itself sends the transaction. */
  async signDappTransaction(transaction: TronDappOrder): Promise<string> {
    const { expirationMs, order = '', pageOrder, quote, rawBytes, row } = transaction;
    const { access, clock, sends } = this.#parts;
    const signature = access.account().signRawData(rawBytes);
    const txId = tronTransactionId(rawBytes);
    if (!sends.payments.all.some((one) => one.txId === txId)) {
      const sentAt = clock.now();
      const limit = Math.min(expirationMs, sentAt + longestLifeMs);
      const payment = { txId, order, pageOrder, raw: '', limit, sentAt };
      // It stays in doubt: only the page knows whether it sends it. Who pays the same by hand then is stopped.
      await sends.payments.send(newPayment({ ...payment, row: tronRowOf(row, quote.totalSun) }), true);
    }
    AppLogger.i(`TRON: signed dApp transaction ${txId}; the dApp broadcasts it`);
    return bytesToHex(signature);
  }

  async #describe(owner: string, contract: string): Promise<TokenContractInfo> {
    const { access, prices } = this.#parts;
    const rpc = await access.rpc();
    const answer = await readTronContract(rpc, contract);
    if (!answer) {
      return notAToken;
    }
    prices.rememberEnergyTerms(contract, answer);
    const answerTo = async (selector: string) => {
      try {
        const question = { contract, data: bare(selector), callValue: 0n };
        const { isReverted, resultHex } = await constantCall(rpc, owner, question);
        return isReverted ? '' : resultHex;
      } catch (error) {
        if (error instanceof TronRpcException) {
          return ''; // Some tokens have no name, and others no decimals.
        }
        throw error;
      }
    };
    const [decimals, name, symbol] = await Promise.all([
      answerTo(erc20DecimalsCallData),
      answerTo(erc20NameCallData),
      answerTo(erc20SymbolCallData),
    ]);
    return { isToken: true, ...erc20MetadataFrom(decimals, name, symbol) };
  }
}
