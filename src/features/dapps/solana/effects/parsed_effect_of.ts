import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { integerOrNull } from '#/core/wallet/solana/rpc/solana_answers';
import {
  isSolanaTokenProgram,
  lookupTableProgram,
  stakeProgram,
  systemProgram,
} from '#/core/wallet/solana/solana_programs';
import { parsedStakeEffectOf } from './parsed_stake_effect_of';
import type { SolanaEffect } from './solana_effect';
import { upgradeableLoaderProgram } from './solana_effects_of';
import { textOrNull } from './text_or_null';
import { namesEffect, unwrapEffect } from './token_effects_of';
import { parsedVoteEffectOf, voteProgram } from './vote_effects_of';
import { whole } from './whole';

/** Of an instruction that the node has put into words. */
export function parsedEffectOf(program: string, type: string, info: JsonObject): SolanaEffect | null {
  if (isSolanaTokenProgram(program)) {
    return tokenEffect(type, info);
  }
  switch (program) {
    case systemProgram:
      return systemEffect(type, info);
    case stakeProgram:
      return parsedStakeEffectOf(type, info);
    case voteProgram:
      return parsedVoteEffectOf(type, info);
    case lookupTableProgram:
      return lookupTableEffect(type, info);
    case upgradeableLoaderProgram:
      return loaderEffect(type, info);
    default:
      return null;
  }
}

function systemEffect(type: string, info: JsonObject): SolanaEffect | null {
  const [source, account, owner] = [info.source, info.account, info.owner].map(textOrNull);
  const lamports = amountOrNull(info.lamports);
  switch (type) {
    case 'createAccount':
    case 'createAccountWithSeed':
    case 'createAccountAllowPrefund': {
      const newAccount = textOrNull(info.newAccount);
      const created = whole({ kind: 'createAccount', source: source ?? newAccount, newAccount, lamports });
      return created && { ...created, owner: owner ?? null };
    }
    case 'assign':
    case 'assignWithSeed':
      return account ? { kind: 'assign', account, owner: owner ?? null } : null;
    case 'allocate':
    case 'allocateWithSeed':
      return account ? { kind: 'allocate', account, space: amountOrNull(info.space) } : null;
    case 'transfer':
    case 'transferWithSeed': {
      const authority = textOrNull(info.sourceBase) ?? source;
      const destination = textOrNull(info.destination);
      return whole({ kind: 'transfer', authority, destination, lamports });
    }
    case 'advanceNonce':
    case 'withdrawFromNonce':
    case 'initializeNonce':
    case 'authorizeNonce':
    case 'upgradeNonce':
      return { kind: 'nonce' };
    default:
      return null;
  }
}

function tokenEffect(type: string, info: JsonObject): SolanaEffect | null {
  const owner = textOrNull(info.owner) ?? textOrNull(info.multisigOwner);
  const account = textOrNull(info.account);
  const authority = textOrNull(info.authority) ?? textOrNull(info.multisigAuthority);
  switch (type) {
    case 'initializeMint':
    case 'initializeMint2':
      return whole({ kind: 'newToken', mint: textOrNull(info.mint) });
    case 'approve':
    case 'approveChecked': {
      const [source, delegate] = [info.source, info.delegate].map(textOrNull);
      const checked = isJsonObject(info.tokenAmount) ? info.tokenAmount : {};
      const amount = amountOrNull(typeof checked.amount === 'string' ? checked.amount : info.amount);
      const approval = whole({ kind: 'approve', source, delegate, owner, amount });
      const decimals = Number.isInteger(checked.decimals) ? Number(checked.decimals) : null;
      return approval && { ...approval, mint: textOrNull(info.mint), decimals };
    }
    case 'setAuthority': {
      const changed = account ?? textOrNull(info.mint);
      const change = whole({ kind: 'setAuthority', account: changed, authority });
      return change && { ...change, newAuthority: textOrNull(info.newAuthority) };
    }
    case 'updateTokenMetadataAuthority':
    case 'updateTokenGroupAuthority': {
      const named = textOrNull(info.metadata) ?? textOrNull(info.group);
      return namesEffect(named, textOrNull(info.updateAuthority), textOrNull(info.newAuthority));
    }
    case 'withdrawConfidentialTransfer':
    case 'confidentialTransfer':
    case 'confidentialTransferWithFee':
      return { kind: 'unreadable' };
    case 'withdrawWithheldTokensFromMint':
    case 'withdrawWithheldTokensFromAccounts':
      return whole({
        kind: 'takeFees',
        mint: textOrNull(info.mint),
        destination: textOrNull(info.feeRecipient),
        authority:
          textOrNull(info.withdrawWithheldAuthority) ?? textOrNull(info.multisigWithdrawWithheldAuthority),
      });
    case 'withdrawExcessLamports':
      return whole({
        kind: 'takeExcess',
        account: textOrNull(info.source),
        destination: textOrNull(info.destination),
        authority,
      });
    case 'unwrapLamports':
      return unwrapEffect(
        textOrNull(info.source),
        textOrNull(info.destination),
        authority,
        amountOrNull(info.amount),
      );
    case 'closeAccount':
      return whole({
        kind: 'close',
        account,
        destination: textOrNull(info.destination),
        authority: owner,
      });
    default:
      return null;
  }
}

function loaderEffect(type: string, info: JsonObject): SolanaEffect | null {
  const [account, authority] = [info.account, info.authority].map(textOrNull);
  if (type === 'upgrade') {
    const [program, upload, destination] = [info.programAccount, info.bufferAccount, info.spillAccount].map(
      textOrNull,
    );
    return whole({ kind: 'upgrade', program, upload, destination, authority });
  }
  if (!account || !authority) {
    return null;
  }
  switch (type) {
    case 'setAuthority':
    case 'setAuthorityChecked':
      return { kind: 'setAuthority', account, authority, newAuthority: textOrNull(info.newAuthority) };
    case 'close':
      return whole({ kind: 'close', account, destination: textOrNull(info.recipient), authority });
    default:
      return null;
  }
}

function lookupTableEffect(type: string, info: JsonObject): SolanaEffect | null {
  const [account, authority, destination] = [
    info.lookupTableAccount,
    info.lookupTableAuthority,
    info.recipient,
  ].map(textOrNull);
  return type === 'closeLookupTable' ? whole({ kind: 'close', account, destination, authority }) : null;
}

/** Nodes write amounts as numbers or as digits. */
function amountOrNull(value: unknown): bigint | null {
  return typeof value === 'string' && /^\d+$/.test(value) ? BigInt(value) : integerOrNull(value);
}
