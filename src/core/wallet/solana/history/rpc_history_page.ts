import { isJsonObject } from '../../../utils/json_object';
import { confirmed } from '../rpc/solana_answers';
import type { SolanaRpc } from '../rpc/solana_rpc';
import type { SolanaTxRow } from '../state/solana_tx_row';
import { MergedCursor } from './merged_cursor';
import { parseSolanaTransaction } from './parse_solana_transaction';

export interface SolanaHistoryPage {
  /** Newest first. */
  readonly rows: readonly SolanaTxRow[];
  /** Where the next older page begins; null: there is none. */
  readonly next: string | null;
}

interface SolanaHistoryQuestion {
  /** The wallet. */
  readonly address: string;
  readonly tokenAccounts: Iterable<string>;
  readonly cursor: string | null;
  /** Rows that need not be asked for again, by signature. */
  readonly held: ReadonlyMap<string, SolanaTxRow>;
}

const pageSize = 10;

/** Version 1 is more than what web pages may have signed, but it is history all the same. */
export const transactionDetails = {
  encoding: 'json',
  maxSupportedTransactionVersion: 1,
  ...confirmed,
} as const;

/** A node has a list for each address only. This merges those of the wallet and its token accounts. */
export async function rpcHistoryPage(
  rpc: SolanaRpc,
  { address, cursor: cursorText, held, tokenAccounts }: SolanaHistoryQuestion,
): Promise<SolanaHistoryPage> {
  const cursor = MergedCursor.parse(cursorText);
  const addresses = [...new Set([address, ...tokenAccounts])];
  const unread = addresses.filter((one) => !cursor.done.has(one));
  if (unread.length === 0) {
    return { rows: [], next: null };
  }
  const answers = await rpc.batch(
    unread.map((one) => {
      const before = cursor.positions.get(one) ?? cursor.everyBefore;
      const options = { limit: pageSize, ...confirmed, ...(before !== null && { before }) };
      return ['getSignaturesForAddress', [one, options]] as const;
    }),
  );
  const lists = unread.map((one, place) => ({ address: one, entries: entriesIn(answers[place]) }));
  const slots = new Map(lists.flatMap(({ entries }) => entries));
  const signatures = [...slots]
    .sort(([, a], [, b]) => b - a)
    .slice(0, pageSize)
    .map(([signature]) => signature);

  const next = cursorAfter(cursor, lists, new Set(signatures));
  const rows = await rowsOf(rpc, signatures, address, held);
  return { rows, next: addresses.every((one) => next.done.has(one)) ? null : MergedCursor.encode(next) };
}

type Entry = readonly [signature: string, slot: number];

interface AddressHistory {
  readonly address: string;
  readonly entries: readonly Entry[];
}

function entriesIn(answer: unknown): readonly Entry[] {
  const entries = Array.isArray(answer) ? answer.filter(isJsonObject) : [];
  return entries.flatMap(({ signature, slot }) =>
    typeof signature === 'string' && typeof slot === 'number' ? [[signature, slot] as const] : [],
  );
}

function cursorAfter(
  cursor: MergedCursor,
  lists: readonly AddressHistory[],
  taken: ReadonlySet<string>,
): MergedCursor {
  const positions = new Map(cursor.positions);
  const done = new Set(cursor.done);
  for (const { address, entries } of lists) {
    const firstLeft = entries.findIndex(([signature]) => !taken.has(signature));
    const takenCount = firstLeft < 0 ? entries.length : firstLeft;
    const [last] = entries[takenCount - 1] ?? [];
    if (last !== undefined) {
      positions.set(address, last);
    }
    if (firstLeft < 0 && entries.length < pageSize) {
      done.add(address);
    }
  }
  return { ...cursor, positions, done };
}

async function rowsOf(
  rpc: SolanaRpc,
  signatures: readonly string[],
  address: string,
  held: ReadonlyMap<string, SolanaTxRow>,
): Promise<readonly SolanaTxRow[]> {
  const unknown = signatures.filter((signature) => !held.has(signature));
  const answers = await rpc.batch(
    unknown.map((signature) => ['getTransaction', [signature, transactionDetails]] as const),
  );
  const read = new Map(
    unknown.map((signature, place) => [signature, parseSolanaTransaction(answers[place], address)]),
  );
  return signatures.flatMap((signature) => held.get(signature) ?? read.get(signature) ?? []);
}
