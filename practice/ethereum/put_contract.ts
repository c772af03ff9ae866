import { bigIntToHex } from '#/core/wallet/evm/hex_quantity';
import type { ContractRunner } from './contract_facts';

/** `address` is "0x" and 40 digits. */
export async function putContract(
  runner: ContractRunner,
  address: string,
  code: string,
  words: readonly bigint[],
): Promise<void> {
  await runner.call('anvil_setCode', address, code);
  for (const [place, word] of words.entries()) {
    const value = `0x${word.toString(16).padStart(64, '0')}`;
    await runner.call('anvil_setStorageAt', address, bigIntToHex(BigInt(place)), value);
  }
}

interface RunnersLog {
  readonly transactionHash: string;
  readonly topics: readonly string[];
  readonly data: string;
}

/** From the first block that is a real one: the runner looks at each in between. */
export async function readLogs(
  runner: ContractRunner,
  address: string,
  firstBlock: number,
): Promise<readonly RunnersLog[]> {
  const filter = { address, fromBlock: bigIntToHex(BigInt(firstBlock)), toBlock: 'latest' };
  return (await runner.call('eth_getLogs', filter)) as readonly RunnersLog[];
}
