import type { Asset } from '../../../assets/asset';
import { nativeAsset } from '../../../assets/native_asset';
import { CoinType } from '../../../coins/coin_type';
import { discoveredToken } from '../../discovered_token';
import type { FeedBuffer } from '../../history/feed_buffer';
import { isDustTransfer } from '../../is_dust_transfer';
import type { TransferPurpose } from '../../wallet_transfer';
import { tronTokenAssetId } from '../tron_token_asset_id';
import { tronConfirmations, tronConfirmationsByTime } from './tron_confirmations';
import type { TronTokenTransferRecord, TronTxRecord } from './tron_history_records';

export interface TronActivityRow {
  readonly txId: string;
  readonly assetId: string;
  readonly amount: bigint;
  readonly incoming: boolean;
  readonly confirmations: number;
  readonly timestampMs: number;
  readonly feeAtomic: bigint | null;
  readonly purpose: TransferPurpose | null;
}

/** How the activity is to be shown. */
export interface TronActivityView {
  readonly address: string;
  /** Of the latest block; 0 until one was seen. */
  readonly headNumber: number;
  readonly headTimeMs: number;
  readonly hidesDust: boolean;
  /** Leaves out tokens that nobody has added. */
  readonly hidesUnknownTokens: boolean;
  /** By asset id. */
  readonly tokens: ReadonlyMap<string, Asset>;
}

export interface TronFeeds {
  readonly txs: FeedBuffer<TronTxRecord>;
  readonly tokens: FeedBuffer<TronTokenTransferRecord>;
}

interface TokenRow {
  readonly row: TronActivityRow;
  readonly isReady: boolean;
  readonly tx: TronTxRecord | null;
}

const trx = nativeAsset(CoinType.tron);

export interface TronHistoryRows {
  /** Newest first. */
  readonly rows: readonly TronActivityRow[];
  /** Tokens that only the history knows. */
  readonly found: readonly Asset[];
}

/**
 * All that can be shown so far. A row waits until the other feed reaches as far back: what belongs to the same
 * transaction would be missing in it.
 */
export function tronHistoryRows({ tokens, txs }: TronFeeds, view: TronActivityView): TronHistoryRows {
  const { address, hidesDust } = view;
  const txsById = new Map(txs.records.map((tx) => [tx.txId, tx]));
  const found = new Map<string, Asset>();
  const approvals = new Set<string>();
  const tokenRows: TokenRow[] = [];
  for (const transfer of tokens.records) {
    const tx = txsById.get(transfer.txId) ?? null;
    if (transfer.type === 'Approval' && transfer.from === address) {
      approvals.add(transfer.txId);
    }
    const row = transfer.type === 'Transfer' ? tronTokenTransferFrom(transfer, tx, view) : null;
    const id = tronTokenAssetId(transfer.contract);
    const asset = view.tokens.get(id) ?? null;
    if (!row || isUnwanted(row, tx, asset, view)) {
      continue;
    }
    // Later than its oldest, because others of that very moment may still be missing.
    const isReady = txs.reaches(transfer.timestampMs - 1);
    const token = isReady && !asset ? discoveredToken(id, trx.chain, transfer) : null;
    if (token) {
      found.set(token.id, token);
    }
    tokenRows.push({ row, isReady, tx });
  }
  const payers = rowsThatCarryFees(tokenRows, address);
  const shownAsTokens = new Set(tokenRows.map(({ row }) => row.txId));
  const txRows = txs.records.flatMap((tx) => {
    const isShown = shownAsTokens.has(tx.txId) && tronCallNetTrxOut(tx, address) === 0n;
    const row = isShown || !tokens.reaches(tx.timestampMs) ? null : tronTransferFrom(tx, view);
    if (!row || (hidesDust && tx.owner !== address && isDustTransfer(row, trx))) {
      return [];
    }
    const isApproval = row.purpose === 'contractCall' && approvals.has(tx.txId);
    const feeAtomic = payers.has(tx.txId) ? null : row.feeAtomic;
    return { ...row, feeAtomic, purpose: isApproval ? ('approval' as const) : row.purpose };
  });
  const readyTokenRows = tokenRows
    .filter(({ isReady }) => isReady)
    .map(({ row, tx }) => (payers.get(row.txId) === row ? { ...row, feeAtomic: tx?.fee ?? null } : row));
  return {
    rows: [...txRows, ...readyTokenRows].sort((a, b) => b.timestampMs - a.timestampMs),
    found: [...found.values()],
  };
}

/** Spam, dust, and payments of nothing that strangers make in the name of this address. */
function isUnwanted(
  row: TronActivityRow,
  tx: TronTxRecord | null,
  asset: Asset | null,
  { address, hidesDust, hidesUnknownTokens }: TronActivityView,
): boolean {
  if (hidesUnknownTokens && !asset) {
    return true;
  }
  const isPoison = !row.incoming && row.amount === 0n && tx?.owner !== address;
  return hidesDust && (isPoison || isDustTransfer(row, asset));
}

/** By transaction: the one token row that shows its fee, an outgoing one if there is any. */
function rowsThatCarryFees(
  tokenRows: readonly TokenRow[],
  address: string,
): ReadonlyMap<string, TronActivityRow> {
  const payers = new Map<string, TronActivityRow>();
  for (const { row, tx } of tokenRows) {
    const isPaidHere = tx?.owner === address && tronCallNetTrxOut(tx, address) <= 0n;
    const chosen = payers.get(row.txId);
    if (isPaidHere && (!chosen || (chosen.incoming && !row.incoming))) {
      payers.set(row.txId, row);
    }
  }
  return payers;
}

/** Null for what moved nothing of this account, not even a fee, and hasn't failed. */
function tronTransferFrom(
  tx: TronTxRecord,
  { address, headNumber }: TronActivityView,
): TronActivityRow | null {
  const { amount, blockNumber, fee, isSuccess, timestampMs, to, txId, type } = tx;
  const isMine = tx.owner === address;
  const row = {
    txId,
    assetId: trx.id,
    confirmations: tronConfirmations(headNumber, blockNumber),
    timestampMs,
    feeAtomic: isMine ? fee : null,
    purpose: null,
  };
  if (isSuccess && type === 'TransferContract') {
    return isMine || to === address ? { ...row, amount, incoming: !isMine } : null;
  }
  const net = tronCallNetTrxOut(tx, address);
  if (net !== 0n) {
    return { ...row, amount: net < 0n ? -net : net, incoming: net < 0n };
  }
  const purpose = isSuccess ? (type === 'TriggerSmartContract' ? 'contractCall' : null) : 'failed';
  const isToTell = fee > 0n || !isSuccess; // Its sender has read "Sent!", also when no TRX was left for the fee.
  return isMine && isToTell ? { ...row, amount: 0n, incoming: false, purpose } : null;
}

/** What a contract call took from this account. Below 0: it gave something. */
function tronCallNetTrxOut(
  { amount, internalIn, isSuccess, owner, type }: TronTxRecord,
  address: string,
): bigint {
  if (type !== 'TriggerSmartContract' || !isSuccess) {
    return 0n;
  }
  return (owner === address ? amount : 0n) - (internalIn.get(address) ?? 0n);
}

function tronTokenTransferFrom(
  { contract, from, timestampMs, to, txId, value }: TronTokenTransferRecord,
  tx: TronTxRecord | null,
  { address, headNumber, headTimeMs }: TronActivityView,
): TronActivityRow | null {
  if (from !== address && to !== address) {
    return null;
  }
  const isToSelf = from === to;
  return {
    txId,
    assetId: isToSelf ? trx.id : tronTokenAssetId(contract),
    amount: isToSelf ? 0n : value,
    incoming: from !== address,
    confirmations: tx
      ? tronConfirmations(headNumber, tx.blockNumber)
      : tronConfirmationsByTime(headTimeMs, timestampMs),
    timestampMs,
    feeAtomic: null,
    purpose: isToSelf ? 'selfTransfer' : null,
  };
}
