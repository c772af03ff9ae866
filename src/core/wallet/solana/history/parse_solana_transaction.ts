import { FormatException } from '#/toolkit/format_exception';
import { jsonList } from '../../../utils/json_list';
import { jsonMember } from '../../../utils/json_member';
import { isJsonObject, type JsonObject } from '../../../utils/json_object';
import { JsonRecord } from '../../../utils/json_record';
import { AppLogger } from '../../../utils/logger';
import { integerOf, integerOrNull } from '../rpc/solana_answers';
import {
  associatedTokenProgram,
  computeBudgetProgram,
  formerMemoProgram,
  memoProgram,
  stakeProgram,
  systemProgram,
  token2022Program,
  tokenProgram,
  wrappedSolMint,
} from '../solana_programs';
import { solanaStakeKindOfBase58 } from '../state/solana_stake_kind';
import type { SolanaTxRow } from '../state/solana_tx_row';

/** Those that only move money. */
const plainPrograms: ReadonlySet<string> = new Set([
  systemProgram,
  computeBudgetProgram,
  tokenProgram,
  token2022Program,
  associatedTokenProgram,
  memoProgram,
  formerMemoProgram,
]);

/** What a transaction, as nodes tell it, did to a wallet. Null for one that can't be read: the others still show. */
export function parseSolanaTransaction(answer: unknown, wallet: string): SolanaTxRow | null {
  try {
    const meta = jsonMember(answer, 'meta');
    return isJsonObject(answer) && isJsonObject(meta) ? rowOf(answer, meta, wallet) : null;
  } catch (error) {
    AppLogger.d(`Solana history: unreadable transaction: ${error}`);
    return null;
  }
}

function rowOf(answer: JsonObject, meta: JsonObject, wallet: string): SolanaTxRow {
  const message = jsonMember(answer, 'transaction', 'message');
  const keys = [
    ...textsIn(jsonMember(message, 'accountKeys')),
    ...textsIn(jsonMember(meta, 'loadedAddresses', 'writable') ?? []),
    ...textsIn(jsonMember(meta, 'loadedAddresses', 'readonly') ?? []),
  ];
  const balances = {
    before: jsonList(meta.preBalances).map(integerOf),
    after: jsonList(meta.postBalances).map(integerOf),
  };
  const payer = keys[0] === wallet;
  const fee = payer ? integerOf(meta.fee) : 0n;
  const place = keys.indexOf(wallet);
  const before = balances.before[place];
  const after = balances.after[place];
  const sol = before === undefined || after === undefined ? 0n : after - before + fee;
  const programs = jsonList(jsonMember(message, 'instructions')).map((instruction) => ({
    program: keys[new JsonRecord(instruction).integer('programIdIndex')],
    data: jsonMember(instruction, 'data'),
  }));
  const stakeSteps = programs
    .filter(({ program }) => program === stakeProgram)
    .map(({ data }) => (typeof data === 'string' ? solanaStakeKindOfBase58(data) : null));
  const record = new JsonRecord(answer);
  return {
    sig: textsIn(jsonMember(answer, 'transaction', 'signatures'))[0] ?? unsigned(),
    slot: record.integer('slot'),
    time: record.integerOrNull('blockTime'),
    failed: (meta.err ?? null) !== null,
    payer,
    fee,
    sol,
    setup: payer && sol < 0n ? depositsIn(meta, balances, -sol) : null,
    ...tokenChangesIn(meta, wallet),
    plain: programs.every(({ program }) => program !== undefined && plainPrograms.has(program)),
    stake: stakeSteps.find((step) => step !== null) ?? null,
  };
}

function tokenChangesIn(meta: JsonObject, wallet: string): Pick<SolanaTxRow, 'tokens' | 'decimals'> {
  const tokens = new Map<string, bigint>();
  const places = new Map<string, number>();
  const count = (balances: unknown, sign: bigint) => {
    for (const balance of jsonList(balances ?? [])) {
      if (jsonMember(balance, 'owner') === wallet) {
        const mint = new JsonRecord(balance).text('mint');
        const amount = new JsonRecord(jsonMember(balance, 'uiTokenAmount'));
        tokens.set(mint, (tokens.get(mint) ?? 0n) + sign * amount.amount('amount'));
        places.set(mint, amount.integer('decimals'));
      }
    }
  };
  count(meta.postTokenBalances, 1n);
  count(meta.preTokenBalances, -1n);
  const hasChanged = ([mint]: readonly [string, unknown]) => tokens.get(mint) !== 0n;
  const decimals = new Map([...places].filter(hasChanged));
  return { tokens: new Map([...tokens].filter(hasChanged)), decimals };
}

interface Balances {
  readonly before: readonly bigint[];
  readonly after: readonly bigint[];
}

/** What went into new token accounts: at most what the wallet lost. SOL that is wrapped there is no deposit. */
function depositsIn(meta: JsonObject, { after, before }: Balances, lost: bigint): bigint | null {
  const older = new Set(
    jsonList(meta.preTokenBalances ?? []).map((entry) => jsonMember(entry, 'accountIndex')),
  );
  let total = 0n;
  for (const entry of jsonList(meta.postTokenBalances ?? [])) {
    const place = integerOrNull(jsonMember(entry, 'accountIndex'));
    const deposit = place === null ? undefined : after[Number(place)];
    if (
      place !== null &&
      deposit !== undefined &&
      !older.has(Number(place)) &&
      before[Number(place)] === 0n
    ) {
      const wrapped =
        jsonMember(entry, 'mint') === wrappedSolMint
          ? new JsonRecord(jsonMember(entry, 'uiTokenAmount')).amount('amount')
          : 0n;
      total += deposit > wrapped ? deposit - wrapped : 0n;
    }
  }
  if (total === 0n) {
    return null;
  }
  return total < lost ? total : lost;
}

function textsIn(json: unknown): readonly string[] {
  return jsonList(json).map((text) => {
    if (typeof text !== 'string') {
      throw new FormatException('not a text');
    }
    return text;
  });
}

function unsigned(): never {
  throw new FormatException('a transaction without a signature');
}
