import { FormatException } from '#/toolkit/format_exception';
import { jsonList } from '../../../utils/json_list';
import { isJsonObject, type JsonObject } from '../../../utils/json_object';
import { JsonRecord } from '../../../utils/json_record';
import { solanaEpochReadFromJson, solanaEpochReadToJson } from './solana_epoch_read';
import { solanaPendingSendFromJson, solanaPendingSendToJson } from './solana_pending_send';
import { solanaStakeAccountFromJson, solanaStakeAccountToJson } from './solana_stake_account';
import { SolanaState } from './solana_state';
import { solanaTokenAccountFromJson, solanaTokenAccountToJson } from './solana_token_account';
import { solanaTxRowFromJson, solanaTxRowToJson } from './solana_tx_row';

const version = 1;

/** How many rows of the activity are kept, so that the file stays small. */
export const keptHistoryRows = 50;

/** The members in the order in which they are stored. */
export function solanaStateToJson(state: SolanaState): JsonObject {
  const { accountPlain, lamports, rewardsEpoch, stakeAccounts, stakeEpoch, stakeRewards, tokenAccounts } =
    state;
  const rewards = [...stakeRewards].map(([address, reward]) => [address, String(reward)]);
  return {
    v: version,
    address: state.address,
    ...(lamports !== null && { lamports: String(lamports) }),
    ...(state.slot !== null && { slot: state.slot }),
    ...(accountPlain !== null && { plain: accountPlain }),
    history: state.history.slice(0, keptHistoryRows).map(solanaTxRowToJson),
    pending: [...state.pendingSends.values()].map(solanaPendingSendToJson),
    ...(tokenAccounts.size > 0 && { tokens: [...tokenAccounts.values()].map(solanaTokenAccountToJson) }),
    ...(stakeAccounts.size > 0 && { stakes: [...stakeAccounts.values()].map(solanaStakeAccountToJson) }),
    ...(stakeEpoch && { epoch: solanaEpochReadToJson(stakeEpoch) }),
    ...(rewards.length > 0 && { rewards: Object.fromEntries(rewards) }),
    ...(rewardsEpoch !== null && { rewardsEpoch }),
    ...(state.stakesReadAt !== null && { stakesAt: Math.floor(state.stakesReadAt) }),
  };
}

/** Throws a `FormatException` for anything but a whole state. */
export function solanaStateFromJson(json: unknown): SolanaState {
  const record = new JsonRecord(json);
  const { epoch, history, lamports, pending, rewards, stakes, stakesAt, tokens, v } = json as JsonObject;
  if (v !== version) {
    throw new FormatException('unsupported Solana state version');
  }
  const state = new SolanaState(
    record.text('address'),
    (lamports ?? null) === null ? null : record.amount('lamports'),
  );
  state.slot = record.integerOrNull('slot');
  state.accountPlain = record.flagOrNull('plain');
  state.history = jsonList(history).map(solanaTxRowFromJson);
  for (const send of jsonList(pending).map(solanaPendingSendFromJson)) {
    state.pendingSends.set(send.txId, send);
  }
  state.tokenAccounts = byAddress(jsonList(tokens ?? []).map(solanaTokenAccountFromJson));
  state.stakeAccounts = byAddress(jsonList(stakes ?? []).map(solanaStakeAccountFromJson));
  state.stakeEpoch = isJsonObject(epoch) ? solanaEpochReadFromJson(epoch) : null;
  const rewardTexts = new JsonRecord(rewards ?? {});
  state.stakeRewards = new Map(
    Object.keys(rewards ?? {}).map((address) => [address, rewardTexts.amount(address)]),
  );
  state.rewardsEpoch = record.integerOrNull('rewardsEpoch');
  state.stakesReadAt = Number.isInteger(stakesAt) ? Number(stakesAt) : null;
  return state;
}

function byAddress<T extends { readonly address: string }>(accounts: readonly T[]): ReadonlyMap<string, T> {
  return new Map(accounts.map((account) => [account.address, account]));
}
