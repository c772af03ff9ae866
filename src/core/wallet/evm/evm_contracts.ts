import type { DeviceClock } from '#/platform/clock/device_clock';
import { isValidEvmAddress } from '../../address/codecs/is_valid_evm_address';
import { nativeAsset } from '../../assets/native_asset';
import { CoinType } from '../../coins/coin_type';
import { ContractRevertException, TransactionException } from '../../error/transaction_errors';
import { isRateLimit } from '../../network/ask_patiently';
import { erc20MetadataFrom, hasContractCode } from '../accounts/abi_answers';
import { erc20DecimalsCallData, erc20NameCallData, erc20SymbolCallData } from '../accounts/erc20_call_data';
import { callOnce } from '../payments/call_once';
import { orderOf, type PaymentTerms, withTerms } from '../payments/payment_under_way';
import { notAToken, type TokenContractInfo } from '../token_contract_info';
import { erc20AssetId } from './erc20_asset_id';
import type { EvmAccess } from './evm_access';
import { nodeFailure, refusalWhileStaging } from './evm_node_errors';
import type { EvmPendingTransaction, ReplacedTransaction } from './evm_pending_transaction';
import { EvmRpcException } from './evm_rpc_exception';
import type { EvmSends } from './evm_sends';
import { type EvmContractCall, stageContractCall } from './stage_contract_call';

export type ContractCallOrder = Pick<EvmContractCall, 'data' | 'to'> &
  Partial<Pick<EvmContractCall, 'gasLimitFallback' | 'valueWei' | 'spendsAsset' | 'spendsAmount'>> &
  PaymentTerms;

export type DappTransactionOrder = Omit<EvmContractCall, 'gasLimitFallback'>;

/** As the wallet itself writes it. */
const tokenPayment = /^0xa9059cbb0{24}([\da-f]{40})([\da-f]{64})$/i;

interface EvmContractsParts {
  readonly access: EvmAccess;
  readonly clock: DeviceClock;
  readonly sends: Pick<EvmSends, 'payments' | 'prepare'>;
}

/** What a wallet does with contracts, for swaps and for web pages. */
export class EvmContracts {
  readonly #access: EvmAccess;
  readonly #clock: DeviceClock;
  readonly #sends: EvmContractsParts['sends'];

  constructor({ access, clock, sends }: EvmContractsParts) {
    this.#access = access;
    this.#clock = clock;
    this.#sends = sends;
  }

  async describeToken(text: string): Promise<TokenContractInfo> {
    const to = text.trim();
    if (!isValidEvmAddress(to)) {
      throw new TransactionException('That is not a valid Ethereum address (checksum mismatch or malformed)');
    }
    const failure = 'Could not look up the contract';
    return this.#withAnotherNode(failure, () => this.#describe(to)).catch((error) => {
      throw error instanceof EvmRpcException
        ? new TransactionException(`${failure}: ${error.message}`)
        : error;
    });
  }

  /** Gives the answer in hexadecimal. */
  async read({ data, to }: Pick<EvmContractCall, 'data' | 'to'>): Promise<string> {
    const contract = contractAddress(to);
    return this.#withAnotherNode('Contract read failed', async () => {
      const rpc = await this.#access.rpc();
      try {
        return String(await rpc.call('eth_call', [{ to: contract, data }, 'latest']));
      } catch (error) {
        throw error instanceof EvmRpcException
          ? new ContractRevertException(`The contract rejected this read: ${error.message}`, error.data)
          : error;
      }
    });
  }

  /** Gives the hash as soon as the network has the call. */
  async call({ to, ...order }: ContractCallOrder): Promise<string> {
    this.#access.account();
    const call = {
      valueWei: 0n,
      spendsAsset: null,
      spendsAmount: null,
      ...order,
      to: contractAddress(to),
    };
    const { payments } = this.#sends;
    return callOnce({ clock: this.#clock, payments }, keyOf(call), async () =>
      (await this.#stage('Could not send the contract call', call)).commit(),
    );
  }

  /**
   * For a web page, whose own fees and number play no part. When the same call left before without a clear answer, it
   * throws once and tells what became of that.
   */
  async stageDappTransaction(order: DappTransactionOrder): Promise<EvmPendingTransaction> {
    this.#access.account();
    const to = order.to.trim();
    if (!isValidEvmAddress(to)) {
      throw new TransactionException('That is not a valid Ethereum address');
    }
    if (order.valueWei < 0n) {
      throw new TransactionException('A transaction value cannot be negative');
    }
    const call = { ...order, to, data: order.data || '0x' };
    return this.#stage('Could not prepare the transaction', call, paymentIn(call) ?? keyOf(call));
  }

  /** Hands a web page's question to the node, whose refusal is the page's to read. */
  rpcCall(method: string, params: readonly unknown[]): Promise<unknown> {
    return this.#withAnotherNode('Node request failed', async () =>
      (await this.#access.rpc()).call(method, params),
    );
  }

  async #describe(to: string): Promise<TokenContractInfo> {
    const rpc = await this.#access.rpc();
    if (!hasContractCode(String(await rpc.call('eth_getCode', [to, 'latest'])))) {
      return notAToken;
    }
    const answerTo = async (data: string) => {
      try {
        return String(await rpc.call('eth_call', [{ to, data }, 'latest']));
      } catch (error) {
        if (error instanceof EvmRpcException && error.isByContract) {
          return '0x'; // Some tokens have no name, and others no decimals.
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

  #stage(
    failure: string,
    call: EvmContractCall & PaymentTerms,
    order = keyOf(call),
  ): Promise<EvmPendingTransaction> {
    const stage = async (replaced: ReplacedTransaction | null) => {
      try {
        return await stageContractCall(this.#access, call, replaced);
      } catch (error) {
        throw error instanceof EvmRpcException ? refusalWhileStaging(error) : error;
      }
    };
    const wish = { order, until: call.until };
    return this.#sends.prepare(wish, (replaced) => this.#withAnotherNode(failure, () => stage(replaced)));
  }

  /** Runs the work once more at another node when this one wants fewer requests. */
  async #withAnotherNode<T>(failure: string, work: () => Promise<T>): Promise<T> {
    try {
      return await work().catch(async (error) => {
        if (isRateLimit(error) && (await this.#access.leaveNode())) {
          return work();
        }
        throw error;
      });
    } catch (error) {
      if (error instanceof TransactionException || error instanceof EvmRpcException) {
        throw error;
      }
      throw nodeFailure(failure, error);
    }
  }
}

/** Tells equal ones. */
function keyOf({ bill, data, paysFor, to, valueWei }: EvmContractCall & PaymentTerms): string {
  return withTerms(`call ${to} ${data} ${valueWei}`.toLowerCase(), { bill, paysFor });
}

/** A call that only pays is the same order as a payment that the user makes without any page. Null for all others. */
function paymentIn({ data, to, valueWei }: EvmContractCall): string | null {
  if (data === '0x') {
    return orderOf({ asset: nativeAsset(CoinType.ethereum), destination: to, amount: valueWei });
  }
  const [, payee, amount] = tokenPayment.exec(data) ?? [];
  return payee && valueWei === 0n
    ? orderOf({ asset: { id: erc20AssetId(to) }, destination: `0x${payee}`, amount: BigInt(`0x${amount}`) })
    : null;
}

function contractAddress(text: string): string {
  const address = text.trim();
  if (!isValidEvmAddress(address)) {
    throw new TransactionException('That is not a valid Ethereum contract address');
  }
  return address;
}
