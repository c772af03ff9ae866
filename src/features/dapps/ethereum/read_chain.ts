import { jsonMember } from '#/core/utils/json_member';
import type { JsonObject } from '#/core/utils/json_object';
import { hasContractCode } from '#/core/wallet/accounts/abi_answers';
import { withTimeLimit } from '#/toolkit/timers';
import { parseQuantity } from '../frame/parse_quantity';
import type { ContractReader } from '../tokens/contract_reader';
import type { EthCall } from './eth_dapp_wallet';

/** What tokens write down whenever some of them change hands: who had them, and who has them now. */
const tokenTransfer = '0xddf252ad1be2c89b69c2b068fc378daa952ba7f163c4a11628f55a4df523b3ef';
const longestReadMs = 3_000;
/** With EIP-7702 an account of a person runs a program, and still does whatever its key signs. */
const programOfAccount = /^0xef0100[\da-f]{40}$/i;

/** Null: nobody can tell. No sheet waits for the node for long. */
export function readInTime(
  { wallet }: EthCall,
  method: string,
  ...params: readonly unknown[]
): Promise<unknown> {
  return withTimeLimit(wallet.rpcCall(method, params), longestReadMs, () => null).catch(() => null);
}

/** Contracts have one, and other wallets can give an account one, as EIP-7702 has it. */
export async function mayHaveProgram(call: EthCall, address: string): Promise<boolean> {
  const code = await readInTime(call, 'eth_getCode', address, 'latest');
  return code === null || hasContractCode(String(code));
}

/** Some services are paid at an account of theirs, and tell by the data what for. */
export async function mayHaveSent(call: EthCall, address: string): Promise<boolean> {
  return parseQuantity(await readInTime(call, 'eth_getTransactionCount', address, 'latest')) !== 0n;
}

/** Whether a transaction has given somebody tokens, by its receipt. */
export function bringsTokens({ logs }: JsonObject, address: string): boolean {
  const receiver = `0x${address.slice(2).toLowerCase().padStart(64, '0')}`;
  return (
    Array.isArray(logs) &&
    logs.some((log) => {
      const topics = jsonMember(log, 'topics');
      return Array.isArray(topics) && topics[0] === tokenTransfer && topics[2] === receiver;
    })
  );
}

/** Whether somebody had more ether after the block of a transaction than before it, by its receipt. */
export async function bringsEther(call: EthCall, { blockNumber }: JsonObject): Promise<boolean> {
  const block = parseQuantity(blockNumber) ?? 0n;
  if (block === 0n) {
    return false;
  }
  const [before = null, after = null] = await Promise.all(
    [block - 1n, block].map(async (at) =>
      parseQuantity(await readInTime(call, 'eth_getBalance', call.address, `0x${at.toString(16)}`)),
    ),
  );
  return before !== null && after !== null && after > before;
}

/** For one request, which can name an address many times. */
export function contractReaderFor(call: EthCall): ContractReader {
  const codes = new Map<string, Promise<unknown>>();
  return {
    async ask(to, data) {
      const answer = await readInTime(call, 'eth_call', { from: call.address, to, data }, 'latest');
      return typeof answer === 'string' ? answer : null;
    },
    async isStranger(address) {
      if (address.toLowerCase() === call.address) {
        return false;
      }
      const reading = codes.get(address) ?? readInTime(call, 'eth_getCode', address, 'latest');
      codes.set(address, reading);
      const code = await reading;
      return typeof code === 'string' ? !hasContractCode(code) || programOfAccount.test(code) : null;
    },
  };
}
