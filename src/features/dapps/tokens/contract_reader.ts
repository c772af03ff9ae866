import { decodeAbiUint } from '#/core/wallet/accounts/abi_answers';

/** What the chain says of contracts, as far as it answers in time. */
export interface ContractReader {
  /** In hexadecimal. Null: the contract refuses, or nobody can tell. */
  readonly ask: (contract: string, data: string) => Promise<string | null>;
  /** Whether somebody else has the key to an account, as nobody has it to a contract. Null: nobody can tell. */
  readonly isStranger: (address: string) => Promise<boolean | null>;
}

/** What contracts are asked by, as ERC-165 has it. */
const standards = {
  /** ERC-721: each is another one. */
  single: '80ac58cd',
  /** ERC-1155: there can be many of each. */
  alike: 'd9b67a26',
} as const;

export type CollectibleStandard = keyof typeof standards;

export async function keepsCollectibles(
  contract: string,
  standard: CollectibleStandard,
  { ask }: Pick<ContractReader, 'ask'>,
): Promise<boolean> {
  const answer = await ask(contract, `0x01ffc9a7${standards[standard].padEnd(64, '0')}`);
  return answer !== null && decodeAbiUint(answer) === 1n;
}
