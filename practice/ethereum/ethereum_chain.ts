import { contractTokenSpecFor } from '#/core/assets/contract_token_spec';
import { CoinType } from '#/core/coins/coin_type';
import { bigIntToHex } from '#/core/wallet/evm/hex_quantity';
import { Turns } from '#/toolkit/turns';
import type { ContractLog } from '../services/contract_chain';
import type { ReceivedPayment } from '../services/paying_chain';
import { Anvil } from './anvil';
import { EthereumIndexer } from './ethereum_indexer';
import { describeCall, forwardCall, mintCall, practiceTokenCode, refuseCall } from './practice_token_calls';
import { putContract, readLogs } from './put_contract';

export const firstHeight = 24_000_000;
/** It would sink with every empty block. */
const usualPrice = 1_000_000_000n;

/**
 * The chain behind one or more nodes: a real one, with the tokens that the app knows. Strangers pay with what they have
 * plenty of, and payments wait for a block.
 *
 *     const chain = await EthereumChain.start();
 *     await chain.pay(address, 10n ** 18n);
 *     await chain.mine();
 */
export class EthereumChain {
  /** What explorers know of it. */
  readonly indexer: EthereumIndexer;
  readonly #anvil: Anvil;
  readonly #stranger: string;
  #height = firstHeight;
  /** Of the latest block, in seconds. */
  #time = 0;
  /** No block is older than the one before it. */
  readonly #turns = new Turns();

  private constructor(anvil: Anvil, stranger: string) {
    this.#anvil = anvil;
    this.#stranger = stranger;
    this.indexer = new EthereumIndexer(this);
  }

  static async start(): Promise<EthereumChain> {
    const anvil = await Anvil.start('--chain-id', '1', '--number', `${firstHeight}`);
    const [stranger] = (await anvil.call('eth_accounts')) as [string];
    const chain = new EthereumChain(anvil, stranger);
    for (const { contract, decimals, name, ticker } of contractTokenSpecFor(CoinType.ethereum)
      ?.builtInTokens ?? []) {
      await chain.addToken(contract ?? '', { name, symbol: ticker, decimals });
    }
    await chain.mine();
    return chain;
  }

  get height(): number {
    return this.#height;
  }

  call(method: string, ...params: readonly unknown[]): Promise<unknown> {
    return this.#anvil.call(method, ...params);
  }

  forward(request: string): Promise<string> {
    return this.#anvil.forward(request);
  }

  /** Puts a token at an address. The payments of its first block can fail, because the token is there only then. */
  async addToken(
    contract: string,
    { decimals, name, symbol }: { readonly name: string; readonly symbol: string; readonly decimals: number },
  ): Promise<void> {
    await this.call('anvil_setCode', contract, practiceTokenCode);
    await this.send(contract, 0n, describeCall(name, symbol, decimals));
  }

  putContract(address: string, code: string, words: readonly bigint[]): Promise<void> {
    return putContract(this, address, code, words);
  }

  async logsOf(address: string): Promise<readonly ContractLog[]> {
    const logs = await readLogs(this, address, firstHeight);
    return logs.map(({ data, topics, transactionHash: txId }) => ({ txId, topics, data }));
  }

  /** A stranger's payment in wei, which waits for a block. Gives its hash. */
  pay(address: string, wei: bigint): Promise<string> {
    return this.send(address, wei);
  }

  /** The same by way of a contract, so that only an indexer of internal transfers knows who got it. */
  payThrough(contract: string, address: string, wei: bigint): Promise<string> {
    return this.send(contract, wei, forwardCall(address));
  }

  received(address: string): Promise<readonly ReceivedPayment[]> {
    return this.indexer.received(address);
  }

  async balanceOf(address: string): Promise<bigint> {
    return BigInt(String(await this.call('eth_getBalance', address, 'latest')));
  }

  /** New tokens for somebody, who has them with the next block. */
  mint(contract: string, address: string, amount: bigint): Promise<string> {
    return this.send(contract, 0n, mintCall(address, amount));
  }

  /** From the next block on the token refuses all payments, with this reason. An empty one ends that. */
  refuse(contract: string, reason: string): Promise<string> {
    return this.send(contract, 0n, refuseCall(reason));
  }

  /** All that waits goes into the first of the new blocks, if it offers their price in wei for each unit of gas. */
  mine(count = 1, price = usualPrice): Promise<void> {
    return this.#turns.take(async () => {
      for (let block = 0; block < count; block += 1) {
        await this.call('anvil_setNextBlockBaseFeePerGas', bigIntToHex(price));
        this.#time = Math.max(this.#time + 1, Math.trunc(Date.now() / 1000));
        await this.call('evm_mine', this.#time);
        this.#height += 1;
      }
    });
  }

  /** A stranger's call of any contract. Gives its hash. */
  async send(to: string, wei: bigint, data = '0x'): Promise<string> {
    const call = { from: this.#stranger, to, value: bigIntToHex(wei), data, gas: '0x7a120' };
    return String(await this.call('eth_sendTransaction', call));
  }

  stop(): Promise<void> {
    return this.#anvil.stop();
  }
}
