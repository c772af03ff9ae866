/*
 * Answers the HTTP requests that wallets and web apps send to a Tron node, by path. A request goes
 * first to the replaceable methods, then to the indexer's two paths, and then to the questions
 * that need a chain. Calls of contracts are translated to Ethereum's JSON-RPC and their results
 * back to Tron's form. The node has a height of its own, which may lag behind the chain or stand
 * still, and blocks and transactions are told from that height. Refusals and reverts become
 * ordinary answers, while other errors are passed on.
 */
import { bytesToHex, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { keccak256 } from '#/core/crypto/keccak256';
import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { parseJson } from '#/core/utils/parse_json';
import { protoMessage } from '#/core/wallet/tron/proto_message';
import type { IssuedCertificate } from '../../host/testing/certificate_authority';
import { HttpServer } from '../servers/http_server';
import { RpcError, type RpcMethods } from '../servers/json_rpc';
import type { ChainNode } from '../servers/local_server';
import { evmAddress } from './tron_address_texts';
import { firstTronHeight, type TronChain, TronRefusal } from './tron_chain';

const mainnetGenesis = '00000000000000001ebf88508a03865c71d452e25f4d51194196a1d22b6653dc';
const testnetGenesis = '0000000000000000d698d4192c56cb6be724a558448e2684802de4d6cd8690dc';

/**
 * A node of Tron. Alone it tells its height and its chain; over a `TronChain` it does all that wallets and web apps ask of one, and is
 * an indexer of the history too, except for what a test gives it to do otherwise:
 *
 *     node.methods['/wallet/triggerconstantcontract'] = () => ({ Error: 'busy' });
 *     node.faults = { '/wallet/broadcasthex': { losesAnswer: true } }; // takes payments, and says nothing
 */
export class TronNode extends HttpServer implements ChainNode {
  /**
   * Changes the ids of the blocks, which end in the genesis of another network. Heights and
   * accounts stay the same.
   */
  isOnWrongChain = false;
  /** It hasn't heard of so many of the latest blocks. */
  blocksBehind = 0;
  readonly #chain: TronChain | null;
  /**
   * Counts only where there is no chain.
   */
  #height = firstTronHeight;
  /**
   * While this is set, it overrides both the chain's height and the lag.
   */
  #stoppedAt: number | null = null;

  constructor(certificate: IssuedCertificate | null = null, chain: TronChain | null = null) {
    super(certificate);
    this.#chain = chain;
  }

  /** By path. */
  readonly methods: RpcMethods = {
    '/wallet/getnowblock': () => this.#block(this.height),
    '/wallet/getblock': () => this.#block(this.height),
    '/wallet/getblockbynum': (params) => this.#block(isJsonObject(params) ? Number(params.num) : 0),
  };

  get height(): number {
    return this.#stoppedAt ?? (this.#chain?.height ?? this.#height) - this.blocksBehind;
  }

  /**
   * Over a chain this sets a lag, not a fixed height: with the chain at 1000, setting 990 means 10
   * blocks behind, and the node tells 991 once the chain is at 1001.
   */
  set height(height: number) {
    if (this.#chain) {
      this.blocksBehind = this.#chain.height - height;
    } else {
      this.#height = height;
    }
  }

  /** Its head stays where it is, whatever the chain does. */
  get standsStill(): boolean {
    return this.#stoppedAt !== null;
  }

  set standsStill(standsStill: boolean) {
    // The height that is read here has the lag in it already. Standing still twice keeps the first
    // height, as the getter then gives the stopped one.
    this.#stoppedAt = standsStill ? this.height : null;
  }

  protected answer({ pathname, searchParams }: URL, body: string): unknown {
    this.requests.push(pathname);
    // Looked up before everything else, so that a method a test puts in wins over the answers
    // below.
    const method = this.methods[pathname];
    if (method) {
      return method(parseJson(body));
    }
    const chain = this.#chain;
    if (pathname === '/tron/txs') {
      return chain?.indexer.transactions(searchParams);
    }
    if (pathname === '/tron/token-txs') {
      return chain?.indexer.tokenTransfers(searchParams);
    }
    // Without a chain, or when the body is no JSON object, there is no answer.
    const question: unknown = chain && parseJson(body);
    return chain && isJsonObject(question) ? this.#ask(chain, pathname, question) : undefined;
  }

  async #ask(chain: TronChain, path: string, question: JsonObject): Promise<unknown> {
    // The cast checks nothing. Fields that are missing become empty strings below, which lead to
    // the answers for something unknown.
    const { address, transaction, value } = question as Readonly<Record<string, string>>;
    switch (path) {
      case '/wallet/getaccount':
        return accountOf(chain, address ?? '');
      case '/wallet/getaccountresource':
        return chain.accounts.get(address ?? '')?.resources ?? {};
      case '/wallet/getchainparameters':
        return {
          chainParameter: Object.entries(chain.prices).map(([key, price]) => ({ key, value: price })),
        };
      case '/wallet/getcontract':
        return chain.contracts.get(value ?? '') ?? {};
      case '/wallet/triggerconstantcontract':
        return constantCall(chain, question);
      case '/wallet/broadcasthex':
        return this.#take(chain, transaction ?? '');
      case '/wallet/broadcasttransaction':
        return this.#take(chain, bytesOf(question));
      case '/wallet/gettransactionfrompending':
        return chain.isWaiting(value ?? '') ? { txID: value } : {};
      case '/wallet/gettransactionbyid':
        return this.#transactionOf(chain, value ?? '');
      case '/wallet/gettransactioninfobyid':
        return this.#infoOf(chain, value ?? '');
      default:
        return undefined;
    }
  }

  /**
   * Both ways to broadcast end here, with the transaction in hex. The ids of the blocks come from
   * this node, since they depend on the network it is on.
   */
  async #take(chain: TronChain, transaction: string): Promise<unknown> {
    try {
      return { result: true, txid: await chain.take(transaction, (number) => this.#block(number).blockID) };
    } catch (error) {
      // Only a refusal is an answer of the network, with its code and its message in hex. Anything
      // else is an error of the program and must come out.
      if (!(error instanceof TronRefusal)) {
        throw error;
      }
      return { code: error.code, message: hexOf(error.message) };
    }
  }

  #transactionOf(chain: TronChain, txId: string): unknown {
    const mined = chain.minedTransaction(txId);
    // A node that lags doesn't know the newest transactions: at height 997, one from block 998
    // isn't there yet, though the chain has it.
    const isThere = mined && mined.blockNumber <= this.height;
    return isThere ? { txID: txId, ret: [{ contractRet: mined.outcome }], raw_data: mined.raw } : {};
  }

  #infoOf(chain: TronChain, txId: string): unknown {
    const mined = chain.minedTransaction(txId);
    if (!mined || mined.blockNumber > this.height) {
      return {};
    }
    // A fee of zero is left out, and so is the result when all went well. The receipt is empty for
    // a success without an EVM hash, such as a plain payment, and names the outcome otherwise.
    const { blockNumber, evmHash, fee, outcome } = mined;
    return {
      id: txId,
      ...(fee > 0 && { fee }),
      blockNumber,
      ...(outcome !== 'SUCCESS' && { result: 'FAILED' }),
      receipt: evmHash || outcome !== 'SUCCESS' ? { result: outcome } : {},
    };
  }

  /**
   * The first 16 hex digits of an id are the block's number and the rest is from the genesis:
   * block 1000 begins with 00000000000003e8. The same number gives the same id each time, so
   * references to blocks can be compared.
   */
  #block(number: number) {
    const genesis = this.isOnWrongChain ? testnetGenesis : mainnetGenesis;
    // Without a chain the blocks are 3 seconds apart, so the time follows from the number alone.
    const timestamp = this.#chain?.timeOf(number) ?? 1_529_891_469_000 + number * 3_000;
    return {
      blockID: number.toString(16).padStart(16, '0') + genesis.slice(16),
      block_header: { raw_data: { number, timestamp } },
    };
  }
}

/**
 * An unknown account is an empty object and not an error. A balance of zero is left out.
 */
async function accountOf(chain: TronChain, address: string): Promise<unknown> {
  const account = chain.accounts.get(address);
  if (!account) {
    return {};
  }
  const balance = await chain.balanceOf(address);
  const { keys, threshold } = account;
  return {
    address,
    ...(balance > 0n && { balance }),
    owner_permission: { permission_name: 'owner', threshold, keys },
  };
}

/**
 * Runs the call without changing the chain. The call comes before the estimate, so one that
 * reverts goes straight to the failed answer.
 */
async function constantCall(chain: TronChain, question: JsonObject): Promise<unknown> {
  const { call_value: value = 0, contract_address: contract, owner_address: owner } = question;
  // Web apps name the function instead.
  const { function_selector: selector, parameter } = question;
  // Data that is given is used as it is. Otherwise it is made of the function's four bytes and the
  // encoded parameters: transfer(address,uint256) gives a9059cbb, followed by them.
  const { data = `${hexOfFunction(String(selector))}${parameter}` } = question;
  const call = {
    from: evmAddress(String(owner)),
    to: evmAddress(String(contract)),
    data: `0x${data}`,
    value: `0x${BigInt(value as number).toString(16)}`,
  };
  try {
    // Ethereum's results begin with 0x and Tron's don't, hence the slice.
    const result = String(await chain.call('eth_call', call, 'latest'));
    return {
      result: { result: true },
      energy_used: Number(await chain.call('eth_estimateGas', call)),
      constant_result: [result.slice(2)],
      transaction: { ret: [{}] },
    };
  } catch (error) {
    // A revert still has a true result, and the failure stands in the transaction's ret. The data
    // of the revert is passed on, so that the caller can read the reason.
    if (!(error instanceof RpcError)) {
      throw error;
    }
    return {
      result: { result: true, message: hexOf('REVERT opcode executed') },
      constant_result: [String(error.data ?? '0x').slice(2)],
      transaction: { ret: [{ ret: 'FAILED' }] },
    };
  }
}

/** Of a transaction that comes as JSON, as web apps send it. */
function bytesOf({ raw_data_hex: raw, signature }: JsonObject): string {
  // The signature may be a list or a single text, and flattening makes a list of both. Only the
  // first one is used.
  const [signed = ''] = [signature].flat();
  // Field 1 is the raw data and field 2 the signature, as in Tron's protobuf message, so this
  // gives the same form as the hex that wallets broadcast.
  return bytesToHex(protoMessage([1, hexToBytes(String(raw))], [2, hexToBytes(String(signed))]));
}

/**
 * The selector must be written without spaces or parameter names, as every character changes the
 * hash.
 */
function hexOfFunction(selector: string): string {
  return bytesToHex(keccak256(utf8ToBytes(selector)).subarray(0, 4));
}

function hexOf(text: string): string {
  return Buffer.from(text).toString('hex');
}
