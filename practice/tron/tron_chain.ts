/*
 * Keeps a small Tron in memory and lets an Anvil node hold balances and run contracts. Wallets'
 * transactions come in through checks of signature, reference block, expiry and funds, while
 * strangers' payments join the same queue directly. Nothing moves until a block is mined: then
 * each waiting transaction is checked for funds again, charged for bandwidth, activation and
 * energy, and recorded with its outcome. Accounts and their resources live here, but the balance
 * is always the node's, so that contracts and plain transfers see the same money.
 */
import { tronAddressOf } from '#/core/address/codecs/tron_address';
import { contractTokenSpecFor } from '#/core/assets/contract_token_spec';
import { CoinType } from '#/core/coins/coin_type';
import { jsonMember } from '#/core/utils/json_member';
import { Anvil } from '../ethereum/anvil';
import {
  describeCall,
  forwardCall,
  mintCall,
  practiceTokenCode,
  refuseCall,
} from '../ethereum/practice_token_calls';
import { putContract, readLogs } from '../ethereum/put_contract';
import { RpcError } from '../servers/json_rpc';
import type { ContractLog } from '../services/contract_chain';
import type { ReceivedPayment } from '../services/paying_chain';
import {
  decodeTronTransaction,
  type TronContractJson,
  type TronTransactionJson,
} from './decode_tron_transaction';
import type { MinedTransaction, WaitingTransaction } from './mined_transaction';
import { base58, evmAddress, hexAddress } from './tron_address_texts';
import { TronIndexer } from './tron_indexer';

export const firstTronHeight = 80_000_000;
const blockTimeMs = 3_000;
/**
 * A fixed account that sends everything tests didn't sign themselves. The node lets it act without
 * a key.
 */
const stranger = tronAddressOf(new Uint8Array(20).fill(0x5a));

/** What the chain charges, in sun, as its own parameters name it. */
const prices = {
  getTransactionFee: 1_000,
  getEnergyFee: 100,
  getCreateAccountFee: 100_000,
  getCreateNewAccountFeeInSystemContract: 1_000_000,
  getCreateNewAccountBandwidthRate: 1,
};

/**
 * "Net" stands for bandwidth. The free part and the part from the account's own resources are
 * counted apart, and each use adds to a "Used" field.
 */
export interface TronResources {
  freeNetUsed: number;
  freeNetLimit: number;
  NetUsed: number;
  NetLimit: number;
  EnergyUsed: number;
  EnergyLimit: number;
}

interface Account {
  readonly resources: TronResources;
  /** Of the owner's permission. */
  keys: readonly { readonly address: string; readonly weight: number }[];
  /**
   * The least weight a signer needs. With a weight of 1 and a threshold of 2 a signature is
   * refused.
   */
  threshold: number;
}

interface Contract {
  readonly origin_address: string;
  readonly consume_user_resource_percent: number;
  readonly origin_energy_limit: number;
}

/** Thrown for a transaction that the chain doesn't take, with its own code. */
export class TronRefusal extends Error {
  constructor(
    readonly code: string,
    message: string,
  ) {
    super(message);
  }
}

/**
 * A small Tron: accounts with their resources, blocks that a test makes, and the tokens that the app knows. Contracts run
 * in a real Ethereum node, where a sun is a wei. Strangers pay with what they have plenty of.
 *
 *     const chain = await TronChain.start();
 *     await chain.pay(address, 100_000_000n);
 *     await chain.mine();
 */
export class TronChain {
  /** What explorers know of it. */
  readonly indexer: TronIndexer;
  /**
   * A copy for each chain, so that a test can change a price without touching other chains.
   */
  readonly prices: Record<string, number> = { ...prices };
  /** By address. */
  readonly accounts = new Map<string, Account>();
  readonly contracts = new Map<string, Contract>();
  readonly #anvil: Anvil;
  /**
   * A map keeps the order of insertion, so `mined` lists the oldest first.
   */
  readonly #mined = new Map<string, MinedTransaction>();
  /** Ids of what wallets have sent: wherever it is by now, it counts once. */
  readonly #taken = new Set<string>();
  readonly #startMs = Date.now();
  #waiting: WaitingTransaction[] = [];
  /**
   * The end of a queue of promises: each call of `mine` starts when the one before it has
   * finished.
   */
  #mining = Promise.resolve();
  #height = firstTronHeight;
  #strangersTransactions = 0;

  private constructor(anvil: Anvil) {
    this.#anvil = anvil;
    this.indexer = new TronIndexer(this);
  }

  static async start(): Promise<TronChain> {
    // The node must not charge for gas, as fees are worked out here in Tron's way. Impersonation
    // lets it send from any address without a key.
    const options = ['--base-fee', '0', '--gas-price', '0', '--auto-impersonate'];
    const chain = new TronChain(await Anvil.start(...options));
    chain.#activate(stranger);
    // 10^24 sun, so that the stranger doesn't run dry.
    await chain.call('anvil_setBalance', evmAddress(stranger), `0x${(10n ** 24n).toString(16)}`);
    for (const { contract, decimals, name, ticker } of contractTokenSpecFor(CoinType.tron)?.builtInTokens ??
      []) {
      await chain.addToken(contract ?? '', { name, symbol: ticker, decimals });
    }
    // Adding a token only queues the call that sets its name, symbol and decimals. This block runs
    // those calls.
    await chain.mine();
    return chain;
  }

  get height(): number {
    return this.#height;
  }

  get mined(): readonly MinedTransaction[] {
    return [...this.#mined.values()];
  }

  /**
   * Time follows the height, not the clock: block 80,000,002 is 6,000 ms after the start. Mining
   * many blocks therefore also makes transactions expire.
   */
  timeOf(height: number): number {
    return this.#startMs + (height - firstTronHeight) * blockTimeMs;
  }

  /** Asks the program that runs the contracts. */
  call(method: string, ...params: readonly unknown[]): Promise<unknown> {
    return this.#anvil.call(method, ...params);
  }

  async addToken(
    contract: string,
    { decimals, name, symbol }: { readonly name: string; readonly symbol: string; readonly decimals: number },
  ): Promise<void> {
    // The code is in place at once, but the description waits for the next block.
    await this.putContract(contract, practiceTokenCode, []);
    this.send(contract, 0n, describeCall(name, symbol, decimals));
  }

  async putContract(contract: string, code: string, words: readonly bigint[]): Promise<void> {
    await putContract(this, evmAddress(contract), code, words);
    this.contracts.set(contract, {
      origin_address: stranger,
      consume_user_resource_percent: 100,
      origin_energy_limit: 10_000_000,
    });
  }

  async logsOf(contract: string): Promise<readonly ContractLog[]> {
    const logs = await readLogs(this, evmAddress(contract), 0);
    // The node knows only its own hashes, so each log is matched to the Tron transaction that
    // caused it. Logs of anything else are left out.
    return logs.flatMap(({ data, topics, transactionHash }) => {
      const transaction = this.mined.find(({ evmHash }) => evmHash === transactionHash);
      return transaction ? { txId: transaction.txId, topics, data } : [];
    });
  }

  /** A stranger's payment in sun, which waits for a block. Gives its id. */
  pay(address: string, sun: bigint): string {
    return this.#enqueue('TransferContract', { to_address: hexAddress(address), amount: Number(sun) });
  }

  /** The same by way of a contract, so that only an indexer of internal transfers knows who got it. */
  payThrough(contract: string, address: string, sun: bigint): string {
    // A contract call doesn't activate whoever it pays, unlike a plain transfer, so this is done
    // up front.
    this.#activate(address);
    return this.send(contract, sun, forwardCall(evmAddress(address)));
  }

  /** New tokens for somebody, who has them with the next block. */
  mint(contract: string, address: string, amount: bigint): string {
    return this.send(contract, 0n, mintCall(evmAddress(address), amount));
  }

  /** From the next block on the token refuses all payments, with this reason. An empty one ends that. */
  refuse(contract: string, reason: string): string {
    return this.send(contract, 0n, refuseCall(reason));
  }

  /** A stranger's call of any contract. */
  send(contract: string, sun: bigint, data: string): string {
    // Addresses and data go in as Tron writes them, without "0x". `#runCall` puts that back for
    // the node.
    return this.#enqueue('TriggerSmartContract', {
      contract_address: hexAddress(contract),
      call_value: Number(sun),
      data: data.replace(/^0x/, ''),
    });
  }

  /** All that waits goes into the first of the new blocks. */
  mine(count = 1): Promise<void> {
    // Two blocks at once would mix up the height and the balances, so calls are lined up.
    this.#mining = this.#mining.then(() => this.#mine(count));
    return this.#mining;
  }

  async #mine(count: number): Promise<void> {
    const now = this.timeOf(this.#height);
    this.#height += 1;
    // Measured against the last block, before the height grows. What has expired is dropped
    // silently.
    const waiting = this.#waiting.filter(({ raw }) => raw.expiration > now);
    // Emptied before the first wait, so that what arrives while the block is being made waits for
    // the next one.
    this.#waiting = [];
    // One after the other, since each may spend what the next one counts on.
    for (const transaction of waiting) {
      if (await this.#isStillCovered(transaction)) {
        this.#mined.set(transaction.txId, await this.#run(transaction));
      } else {
        // Forgetting the id lets the wallet send the same transaction again later.
        this.#taken.delete(transaction.txId);
      }
    }
    // The rest are empty blocks. With `mine(3)` at 80,000,000 the transactions land in 80,000,001
    // and the height ends at 80,000,003.
    this.#height += count - 1;
  }

  received(address: string): Promise<readonly ReceivedPayment[]> {
    return this.indexer.received(address);
  }

  async balanceOf(address: string): Promise<bigint> {
    return BigInt(String(await this.call('eth_getBalance', evmAddress(address), 'latest')));
  }

  isWaiting(txId: string): boolean {
    return this.#waiting.some((transaction) => transaction.txId === txId);
  }

  minedTransaction(txId: string): MinedTransaction | null {
    return this.#mined.get(txId) ?? null;
  }

  /** Takes a wallet's transaction, or throws a `TronRefusal`. Gives its id. */
  async take(hexadecimal: string, blockIdAt: (number: number) => string): Promise<string> {
    // Whatever the decoder throws becomes a refusal, so that callers need to deal with one kind of
    // error only.
    const { raw, signer, size, txId } = await decodeTronTransaction(hexadecimal).catch((error) => {
      throw new TronRefusal('OTHER_ERROR', `not a transaction: ${error}`);
    });
    const owner = this.accounts.get(base58(ownerOf(raw)));
    // Only one signer is looked at, so that key alone must reach the threshold. An account that
    // was never activated fails here as well.
    const weight = owner?.keys.find(({ address }) => address === base58(signer))?.weight ?? 0;
    if (!owner || weight < owner.threshold) {
      throw new TronRefusal('SIGERROR', 'Validate signature error');
    }
    if (!this.#isRefBlock(raw, blockIdAt)) {
      throw new TronRefusal('TAPOS_ERROR', 'Tapos check error');
    }
    const now = this.timeOf(this.#height);
    // The expiry must lie after the last block, and at most 24 hours after it.
    if (raw.expiration <= now || raw.expiration > now + 86_400_000) {
      throw new TronRefusal('TRANSACTION_EXPIRATION_ERROR', 'Transaction expired');
    }
    if (this.#taken.has(txId)) {
      throw new TronRefusal('DUP_TRANSACTION_ERROR', 'Dup transaction.');
    }
    // Noted before the wait for the balance, so that a second copy sent meanwhile counts as a
    // duplicate. If the funds don't suffice it is taken back and the wallet may retry.
    this.#taken.add(txId);
    await this.#checkFunds(raw, size).catch((error) => {
      this.#taken.delete(txId);
      throw error;
    });
    this.#waiting.push({ txId, raw, size });
    return txId;
  }

  stop(): Promise<void> {
    return this.#anvil.stop();
  }

  #isRefBlock(
    { ref_block_bytes: bytes, ref_block_hash: hash }: TronTransactionJson,
    blockIdAt: (number: number) => string,
  ) {
    // The transaction names only the low 16 bits of a block number, so this finds the latest block
    // that has them. At height 80,000,000, whose low bits are b400, "b3ff" differs by 1 and gives
    // 79,999,999.
    const number = this.#height - ((this.#height - Number.parseInt(bytes, 16)) & 0xffff);
    // The hash in the transaction is bytes 8 to 15 of the block's id, hence digits 16 to 32.
    return blockIdAt(number).slice(16, 32) === hash.toLowerCase();
  }

  /** What came before it in the block may have spent the money. Then no block takes it, and nobody remembers it. */
  async #isStillCovered({ raw, size }: WaitingTransaction): Promise<boolean> {
    try {
      await this.#checkFunds(raw, size);
      return true;
    } catch (error) {
      // Only a refusal means "not covered". A failure of the node goes on to whoever is mining.
      if (error instanceof TronRefusal) {
        return false;
      }
      throw error;
    }
  }

  async #checkFunds(raw: TronTransactionJson, size: number): Promise<void> {
    const [{ parameter, type }] = raw.contract;
    const { amount = 0, call_value: callValue = 0, to_address: to } = parameter.value;
    const balance = await this.balanceOf(base58(ownerOf(raw)));
    const { bandwidthFee, activationFee } = this.#feesOf(raw, size);
    // Bandwidth comes first because it has a code of its own; the sum with amount and activation
    // is compared further down. Energy isn't part of this check, as its cost shows only when the
    // call runs.
    if (balance < BigInt(bandwidthFee)) {
      throw new TronRefusal('BANDWITH_ERROR', 'Account resource insufficient error.');
    }
    if (type === 'TransferContract' && to === ownerOf(raw)) {
      throw new TronRefusal('CONTRACT_VALIDATE_ERROR', 'Cannot transfer TRX to yourself.');
    }
    if (balance < BigInt(amount + callValue + bandwidthFee + activationFee)) {
      const message = `Validate ${type} error, balance is not sufficient.`;
      throw new TronRefusal('CONTRACT_VALIDATE_ERROR', `Contract validate error : ${message}`);
    }
  }

  /**
   * Only calculates, and changes nothing. Both the check of funds and the run use it, so they
   * agree on the price as long as nothing happens in between.
   */
  #feesOf(raw: TronTransactionJson, size: number) {
    const resources = this.accounts.get(base58(ownerOf(raw)))?.resources ?? noResources();
    const { to_address: to } = raw.contract[0].parameter.value;
    const { freeNetLimit, freeNetUsed, NetLimit, NetUsed } = resources;
    const {
      getCreateAccountFee = 0,
      getCreateNewAccountFeeInSystemContract = 0,
      getTransactionFee = 0,
    } = this.prices;
    // Paying an account that doesn't exist yet. Free bandwidth doesn't count here: without enough
    // of its own the sender pays 100,000 sun, plus 1,000,000 for the activation. Contract calls
    // have no `to_address` and never get here.
    if (to && !this.accounts.has(base58(to))) {
      const isCovered = NetLimit - NetUsed >= size;
      return {
        pool: isCovered ? ('NetUsed' as const) : null,
        bandwidthFee: isCovered ? 0 : getCreateAccountFee,
        activationFee: getCreateNewAccountFeeInSystemContract,
      };
    }
    const free = freeNetLimit - freeNetUsed >= size ? ('freeNetUsed' as const) : null;
    // The account's own bandwidth goes before the free one, and a pool must cover the whole size.
    // With 600 free, two transactions of 300 cost nothing and a third costs 300 × 1,000 = 300,000
    // sun.
    const pool = NetLimit - NetUsed >= size ? ('NetUsed' as const) : free;
    return { pool, bandwidthFee: pool ? 0 : size * getTransactionFee, activationFee: 0 };
  }

  async #run(transaction: WaitingTransaction): Promise<MinedTransaction> {
    const { raw, size } = transaction;
    const owner = base58(ownerOf(raw));
    // Must come before the recipient is activated below, or the activation fee would vanish.
    const { activationFee, bandwidthFee, pool } = this.#feesOf(raw, size);
    const resources = this.accounts.get(owner)?.resources ?? noResources();
    if (pool) {
      resources[pool] += size;
    }
    await this.#change(owner, -BigInt(bandwidthFee + activationFee));
    const [{ parameter, type }] = raw.contract;
    const { amount = 0, to_address: to = '' } = parameter.value;
    let end = { energyFee: 0, outcome: 'SUCCESS', evmHash: null as string | null };
    if (type === 'TransferContract') {
      this.#activate(base58(to));
      // Each change reads the balance and then writes it, so these have to run in turn.
      await this.#change(owner, -BigInt(amount));
      await this.#change(base58(to), BigInt(amount));
    } else {
      end = await this.#runCall(owner, raw, resources);
    }
    return {
      ...transaction,
      blockNumber: this.#height,
      timestampMs: this.timeOf(this.#height),
      fee: bandwidthFee + activationFee + end.energyFee,
      outcome: end.outcome,
      evmHash: end.evmHash,
    };
  }

  /** Gas stands for energy. */
  async #runCall(
    owner: string,
    { contract, fee_limit: feeLimit }: TronTransactionJson,
    resources: TronResources,
  ) {
    const { call_value: value = 0, contract_address: to = '', data = '' } = contract[0].parameter.value;
    const { getEnergyFee = 1 } = this.prices;
    const left = resources.EnergyLimit - resources.EnergyUsed;
    // The value sent with the call can't pay for energy as well.
    const balance = Number((await this.balanceOf(owner)) - BigInt(value));
    // The account's own energy, plus what the fee limit or the balance can buy, whichever is less.
    // At 100 sun each, a limit of 10,000,000 buys 100,000.
    const gas = left + Math.trunc(Math.min(feeLimit, balance) / getEnergyFee);
    // Tron's "41" in front of the address gives way to "0x".
    const call = { from: evmAddress(owner), to: `0x${to.slice(2)}`, data: `0x${data}` };
    const mostGas = 20_000_000;
    const evmHash = await this.call('eth_sendTransaction', {
      ...call,
      value: `0x${value.toString(16)}`,
      gas: `0x${Math.min(gas, mostGas).toString(16)}`,
      gasPrice: '0x0',
    }).catch((error) => {
      if (error instanceof RpcError) {
        return null; // Too little energy even to begin.
      }
      throw error;
    });
    if (evmHash === null) {
      // Nothing ran, yet the whole limit is charged, or the balance if that is less.
      const energyFee = Math.min(feeLimit, balance);
      await this.#change(owner, -BigInt(energyFee));
      return { energyFee, outcome: 'OUT_OF_ENERGY', evmHash };
    }
    // The call offers a gas price of zero, so a base fee above zero would keep it out of the
    // block.
    await this.call('anvil_setNextBlockBaseFeePerGas', '0x0');
    await this.call('evm_mine');
    const receipt = await this.call('eth_getTransactionReceipt', evmHash);
    const used = Number(jsonMember(receipt, 'gasUsed'));
    // The account's own energy is used first. With 10,000 left and 30,000 used, 20,000 are paid
    // for, which is 2,000,000 sun. The node has already moved the call's value, so only the fee is
    // taken here.
    const free = Math.min(left, used);
    resources.EnergyUsed += free;
    const energyFee = owner === stranger ? 0 : (used - free) * getEnergyFee;
    await this.#change(owner, -BigInt(energyFee));
    // A failed call that used up all its gas ran out of energy; one with gas left was reverted by
    // the contract.
    const failure = used >= gas ? 'OUT_OF_ENERGY' : 'REVERT';
    const outcome = jsonMember(receipt, 'status') === '0x1' ? 'SUCCESS' : failure;
    return { energyFee, outcome, evmHash: String(evmHash) };
  }

  async #change(address: string, by: bigint): Promise<void> {
    if (by !== 0n) {
      const balance = (await this.balanceOf(address)) + by;
      await this.call('anvil_setBalance', evmAddress(address), `0x${balance.toString(16)}`);
    }
  }

  /**
   * Leaves an existing account as it is, with its used resources and any keys a test has set.
   */
  #activate(address: string): void {
    if (!this.accounts.has(address)) {
      const keys = [{ address, weight: 1 }];
      this.accounts.set(address, { resources: noResources(), keys, threshold: 1 });
    }
  }

  #enqueue(type: string, value: Omit<TronContractJson, 'owner_address'>): string {
    this.#strangersTransactions += 1;
    // The counter in hexadecimal, filled up to 64 digits with a repeating "5a", so ids are the
    // same in each run.
    const txId = this.#strangersTransactions.toString(16).padStart(64, '5a');
    const parameter = {
      value: { owner_address: hexAddress(stranger), ...value },
      type_url: `type.googleapis.com/protocol.${type}`,
    };
    const now = this.timeOf(this.#height);
    const raw: TronTransactionJson = {
      contract: [{ type, parameter }],
      fee_limit: 1_000_000_000,
      ref_block_bytes: '',
      ref_block_hash: '',
      expiration: now + 60_000,
      timestamp: now,
    };
    // Goes straight into the queue, past the checks of `take`: it has no signature and no
    // reference block. Expiry and funds are still checked when the block is made.
    this.#waiting.push({ txId, raw, size: 300 });
    return txId;
  }
}

function ownerOf({ contract }: TronTransactionJson): string {
  return contract[0].parameter.value.owner_address;
}

function noResources(): TronResources {
  // A new object for each account, because running a transaction adds to its fields.
  return { freeNetUsed: 0, freeNetLimit: 600, NetUsed: 0, NetLimit: 0, EnergyUsed: 0, EnergyLimit: 0 };
}
