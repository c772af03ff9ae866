import { isJsonObject, type JsonObject } from '../../../utils/json_object';
import { integerOrNull } from '../rpc/solana_answers';
import { isSolanaTokenProgram } from '../solana_programs';
import type { SolanaTokenAccount } from '../state/solana_token_account';

interface ParsedTokenData {
  readonly program: string;
  readonly info: JsonObject;
}

/** What a node has read out of an account of the token programs; null for any other account. */
export function parsedTokenData(value: unknown, type: 'mint' | 'account'): ParsedTokenData | null {
  const { data, owner } = isJsonObject(value) ? value : {};
  const parsed = isJsonObject(data) ? data.parsed : null;
  const { info, type: found } = isJsonObject(parsed) ? parsed : {};
  return typeof owner === 'string' && isSolanaTokenProgram(owner) && found === type && isJsonObject(info)
    ? { program: owner, info }
    : null;
}

/** What tokens of the newer program can do beyond those of the older one, by name. */
export function extensionsIn({ extensions }: JsonObject): ReadonlyMap<string, unknown> {
  const list = Array.isArray(extensions) ? extensions.filter(isJsonObject) : [];
  return new Map(
    list.flatMap(({ extension, state }) => (typeof extension === 'string' ? [[extension, state]] : [])),
  );
}

/** Null for anything but a token account. */
export function readTokenAccount(address: string, value: unknown): SolanaTokenAccount | null {
  const data = parsedTokenData(value, 'account');
  if (!data) {
    return null;
  }
  const { info, program } = data;
  const { mint, owner, state, tokenAmount } = info;
  const { amount, decimals } = isJsonObject(tokenAmount) ? tokenAmount : {};
  const places = integerOrNull(decimals);
  if (
    typeof mint !== 'string' ||
    typeof owner !== 'string' ||
    typeof amount !== 'string' ||
    !/^\d+$/.test(amount) ||
    places === null
  ) {
    return null;
  }
  const confidential = extensionsIn(info).get('confidentialTransferAccount');
  return {
    address,
    mint,
    owner,
    program,
    amount: BigInt(amount),
    decimals: Number(places),
    frozen: state === 'frozen',
    confidential: isJsonObject(confidential) && confidential.allowNonConfidentialCredits === false,
  };
}

/** The same for an entry of a list in which each account has its address. */
export function readKeyedTokenAccount(entry: unknown): SolanaTokenAccount | null {
  const { account, pubkey } = isJsonObject(entry) ? entry : {};
  return typeof pubkey === 'string' ? readTokenAccount(pubkey, account) : null;
}
