import type { DeviceClock } from '#/platform/clock/device_clock';
import { TransactionException, TransferRejectedException } from '../../error/transaction_errors';
import type { JsonObject } from '../../utils/json_object';
import { TtlCache } from '../../utils/ttl_cache';
import { readTronResources } from './tron_account_resources';
import { parseTronChainFees, type TronChainFees } from './tron_chain_fees';
import { constantCall, type TronSignedCall } from './tron_constant_call';
import {
  originCovers,
  parseEnergyTerms,
  type TronContractEnergyTerms,
  tronOriginEnergyShare,
} from './tron_contract_energy_terms';
import type { TronRpc } from './tron_rpc_client';

const freshMs = 3_600_000;

export interface TronCallEnergy {
  /** What the caller is charged. */
  readonly caller: bigint;
  readonly total: bigint;
}

/** What the chain and its contracts charge. Neither changes often, so both are remembered for an hour. */
export class TronPrices {
  readonly #energyTerms: TtlCache<TronContractEnergyTerms>;
  readonly #fees: TtlCache<TronChainFees>;

  constructor(clock: DeviceClock) {
    this.#energyTerms = new TtlCache(clock, freshMs);
    this.#fees = new TtlCache(clock, freshMs);
  }

  fees(rpc: TronRpc): Promise<TronChainFees> {
    return this.#fees.getOrAsk('', async () => parseTronChainFees(await rpc.post('getchainparameters')));
  }

  energyTerms(rpc: TronRpc, contract: string): Promise<TronContractEnergyTerms> {
    return this.#energyTerms.getOrAsk(contract, async () => {
      const answer = await readTronContract(rpc, contract);
      if (!answer) {
        throw new TransactionException(`There is no token contract at ${contract} on TRON mainnet`);
      }
      return parseEnergyTerms(answer);
    });
  }

  rememberEnergyTerms(contract: string, answer: JsonObject): TronContractEnergyTerms {
    const value = parseEnergyTerms(answer);
    this.#energyTerms.put(contract, value);
    return value;
  }

  /** Throws when the contract would refuse. */
  async callEnergy(rpc: TronRpc, owner: string, call: TronSignedCall): Promise<TronCallEnergy> {
    const { isTokenTransfer } = call;
    const [outcome, terms] = await Promise.all([
      constantCall(rpc, owner, call),
      this.energyTerms(rpc, call.contract),
    ]);
    const word = isTokenTransfer ? 'transfer' : 'call';
    if (outcome.isReverted) {
      const refuser = isTokenTransfer ? 'The token contract' : 'The contract';
      throw new TransferRejectedException(`${refuser} refused this ${word}${because(outcome.message)}`);
    }
    const { energyUsed: total } = outcome;
    if (total <= 0n) {
      throw new TransactionException(
        `The TRON node didn't report what this ${word} costs; try again or switch nodes in Settings`,
      );
    }
    return { total, caller: await this.callerEnergy(rpc, owner, terms, total) };
  }

  /** What is left for the caller once the contract's maker has paid a share. */
  async callerEnergy(
    rpc: TronRpc,
    caller: string,
    terms: TronContractEnergyTerms,
    total: bigint,
  ): Promise<bigint> {
    if (!originCovers(terms, caller)) {
      return total;
    }
    const { availableEnergy: available } = await readTronResources(rpc, terms.originAddress);
    return total - tronOriginEnergyShare(terms, { available, caller, total });
  }
}

/** Null: there is no contract. */
export async function readTronContract(rpc: TronRpc, address: string): Promise<JsonObject | null> {
  const answer = await rpc.post('getcontract', { value: address, visible: true });
  return Object.keys(answer).length > 0 ? answer : null;
}

export function because(message: string | null): string {
  return message ? `: ${message}` : '';
}
