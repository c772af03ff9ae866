import { FormatException } from '#/toolkit/format_exception';
import { jsonMember } from '../../../utils/json_member';
import { isJsonObject } from '../../../utils/json_object';
import { integerOrNull } from '../rpc/solana_answers';

/** What a web page's transaction would do, as a node tried it out. */
export interface SolanaDappSimulation {
  /** What the network has against it; null when it works. */
  readonly err: unknown;
  readonly fee: bigint | null;
  /** In the order of the message's `accountKeys`. */
  readonly preBalances: readonly bigint[];
  readonly postBalances: readonly bigint[];
  readonly preTokenBalances: readonly unknown[];
  readonly postTokenBalances: readonly unknown[];
  readonly innerInstructions: readonly unknown[];
  /** What the node took from lookup tables; null when it doesn't tell. */
  readonly loadedWritable: readonly string[] | null;
  readonly loadedReadonly: readonly string[] | null;
  /**
   * The wallet's own accounts as they would be, by address. Null for one that would not exist. Those that the wallet
   * doesn't look after are as they were before.
   */
  readonly accounts: ReadonlyMap<string, unknown>;
}

export function readSolanaDappSimulation(value: unknown, watched: readonly string[]): SolanaDappSimulation {
  if (!isJsonObject(value)) {
    throw new FormatException('no simulation in the answer');
  }
  const { err = null } = value;
  const accounts = Array.isArray(value.accounts) ? value.accounts : null;
  if (err === null && accounts?.length !== watched.length) {
    throw new FormatException('the simulation left out accounts');
  }
  return {
    err,
    fee: integerOrNull(value.fee),
    preBalances: integersIn(value.preBalances),
    postBalances: integersIn(value.postBalances),
    preTokenBalances: listIn(value.preTokenBalances),
    postTokenBalances: listIn(value.postTokenBalances),
    innerInstructions: listIn(value.innerInstructions),
    loadedWritable: textsOrNull(jsonMember(value, 'loadedAddresses', 'writable')),
    loadedReadonly: textsOrNull(jsonMember(value, 'loadedAddresses', 'readonly')),
    accounts: new Map(
      watched.slice(0, accounts?.length ?? 0).map((address, place) => [address, accounts?.[place] ?? null]),
    ),
  };
}

function listIn(value: unknown): readonly unknown[] {
  return Array.isArray(value) ? value : [];
}

function integersIn(value: unknown): readonly bigint[] {
  return listIn(value).flatMap((entry) => integerOrNull(entry) ?? []);
}

function textsOrNull(value: unknown): readonly string[] | null {
  return Array.isArray(value) ? value.filter((entry) => typeof entry === 'string') : null;
}
