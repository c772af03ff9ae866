import type { Asset } from '../../../assets/asset';
import { nativeAsset } from '../../../assets/native_asset';
import { CoinType } from '../../../coins/coin_type';
import { discoveredToken } from '../../discovered_token';
import { isDustTransfer } from '../../is_dust_transfer';
import type { WalletTransfer } from '../../wallet_transfer';
import { erc20AssetId } from '../erc20_asset_id';
import { erc20ApproveSpender, erc20TransferOf } from './call_data_of_history';
import type { EthTokenTxRecord, EthTxRecord } from './eth_records';
import { evmTransferFrom, sameEvmAddress } from './evm_transfer_from';

/** For a payment by a contract whose age the indexer doesn't tell. */
const settledConfirmations = 12;

const soonMs = 3_600_000;

const ether = nativeAsset(CoinType.ethereum);

/** What the three lists of an indexer have told so far. */
export interface EvmHistoryLists {
  readonly native: readonly EthTxRecord[];
  readonly tokens: readonly EthTokenTxRecord[];
  readonly internal: readonly EthTxRecord[];
}

export interface EvmActivityView {
  readonly address: string;
  /** The latest block, or 0. */
  readonly tip: number;
  readonly hidesDust: boolean;
  readonly hidesUnknownTokens: boolean;
  /** By asset id: those that the wallet looks after. */
  readonly tokens: ReadonlyMap<string, Asset>;
  readonly onTokenFound: (token: Asset) => void;
}

/** A row that may still take in fees. */
interface TokenRow {
  readonly record: EthTokenTxRecord;
  row: WalletTransfer;
}

/**
 * Makes rows of what the indexer tells three times over: transactions, token transfers and payments by
 * contracts. Each transaction's fee stands in one row, and an approval's in that of the spending that it allowed.
 */
export function evmActivityRows(lists: EvmHistoryLists, view: EvmActivityView): readonly WalletTransfer[] {
  const parents = new Map(lists.native.map((record) => [record.hash.toLowerCase(), record]));
  const tokenRows = lists.tokens.flatMap((record) => tokenRowOf(record, parents, view));
  takeInFees(tokenRows, parents, view.address);
  const nativeRows = nativeRowsOf(lists.native, tokenRows, parents, view);
  const internalRows = lists.internal.flatMap((record) => internalRowOf(record, view));
  const rows = [...nativeRows, ...tokenRows.map(({ row }) => row), ...internalRows];
  return rows.sort(newestFirst);
}

type Parents = ReadonlyMap<string, EthTxRecord>;

function tokenRowOf(record: EthTokenTxRecord, parents: Parents, view: EvmActivityView): TokenRow[] {
  const { address, hidesDust, hidesUnknownTokens, tokens } = view;
  const id = erc20AssetId(record.contract);
  const token = tokens.get(id) ?? null;
  if (hidesUnknownTokens && !token) {
    return [];
  }
  const parent = parents.get(record.hash.toLowerCase());
  const isFromMe = sameEvmAddress(record.from, address);
  const isToMe = sameEvmAddress(record.to, address);
  const movesNothing = isFromMe && (isToMe || record.value === 0n);
  // Anybody can make a token tell of a transfer of nothing, to get an address into histories that looks like a friend's.
  const isSpoofed = movesNothing && !isToMe && !(parent && sameEvmAddress(parent.from, address));
  const row = evmTransferFrom({
    ...record,
    address,
    assetId: movesNothing && !isSpoofed ? ether.id : id,
    amount: record.value,
    feeWei: isFromMe && isToMe && !parent ? record.fee : null,
  });
  if (hidesDust && (isSpoofed || isDustTransfer(row, token))) {
    return [];
  }
  const found = token ? null : discoveredToken(id, ether.chain, record);
  if (found) {
    view.onTokenFound(found);
  }
  return [{ record, row }];
}

/** The fee of a transaction that moved no Ether belongs to what it did with tokens, and there to what went out. */
function takeInFees(rows: readonly TokenRow[], parents: Parents, address: string): void {
  const payers = new Map<EthTxRecord, TokenRow>();
  for (const candidate of rows) {
    const parent = parents.get(candidate.record.hash.toLowerCase());
    if (parent && parent.value <= 0n && sameEvmAddress(parent.from, address)) {
      const payer = payers.get(parent);
      if (!payer || (payer.row.incoming && !candidate.row.incoming)) {
        payers.set(parent, candidate);
      }
    }
  }
  for (const [{ fee }, payer] of payers) {
    payer.row = payer.row.copyWith({ feeAtomic: fee });
  }
}

function nativeRowsOf(
  records: readonly EthTxRecord[],
  tokenRows: readonly TokenRow[],
  parents: Parents,
  view: EvmActivityView,
): readonly WalletTransfer[] {
  const told = new Set(tokenRows.map(({ record }) => record.hash.toLowerCase()));
  return records.flatMap((record) => {
    const isTold = () =>
      told.has(record.hash.toLowerCase()) || foldApproval(record, tokenRows, parents, view.address);
    if (record.failed) {
      return sameEvmAddress(record.from, view.address) ? [failedRowOf(record, view)] : [];
    }
    if (record.value === 0n && isTold()) {
      return [];
    }
    const row =
      tokenSendOf(record, view) ?? evmTransferFrom({ ...etherOf(record, view), input: record.input });
    return view.hidesDust && isDustTransfer(row, ether) ? [] : [row];
  });
}

function etherOf(record: EthTxRecord, { address }: EvmActivityView) {
  const { confirmations, fee: feeWei, from, hash, timestamp, to, value: amount } = record;
  return { address, assetId: ether.id, amount, confirmations, feeWei, from, hash, timestamp, to };
}

/** Only its fee is gone. */
const failedRowOf = (record: EthTxRecord, view: EvmActivityView): WalletTransfer =>
  evmTransferFrom(etherOf(record, view)).copyWith({ amount: 0n, purpose: 'failed' });

/** For a token's payment that only the list of transactions has so far. */
function tokenSendOf(record: EthTxRecord, view: EvmActivityView): WalletTransfer | null {
  const payment = erc20TransferOf(record.input);
  const id = erc20AssetId(record.to);
  if (record.value !== 0n || !payment || !view.tokens.has(id) || !sameEvmAddress(record.from, view.address)) {
    return null;
  }
  const { amount, recipient } = payment;
  const movesNothing = amount === 0n || sameEvmAddress(recipient, view.address);
  return evmTransferFrom({
    ...etherOf(record, view),
    assetId: movesNothing ? ether.id : id,
    amount,
    to: recipient,
  });
}

/** Adds an approval's fee to the first spending that it allowed, if that came soon. */
function foldApproval(
  approval: EthTxRecord,
  tokenRows: readonly TokenRow[],
  parents: Parents,
  address: string,
): boolean {
  const spender = erc20ApproveSpender(approval.input);
  if (spender === null) {
    return false;
  }
  const [first] = tokenRows
    .filter(({ record }) => {
      const parent = parents.get(record.hash.toLowerCase());
      const wait = record.timestamp.getTime() - approval.timestamp.getTime();
      return (
        sameEvmAddress(record.contract, approval.to) &&
        sameEvmAddress(record.from, address) &&
        wait >= 0 &&
        wait < soonMs &&
        parent !== undefined &&
        sameEvmAddress(parent.to, spender)
      );
    })
    .sort((a, b) => a.record.timestamp.getTime() - b.record.timestamp.getTime());
  if (!first) {
    return false;
  }
  first.row = first.row.copyWith({ feeAtomic: (first.row.feeAtomic ?? 0n) + (approval.fee ?? 0n) });
  return true;
}

function internalRowOf(record: EthTxRecord, view: EvmActivityView): readonly WalletTransfer[] {
  const { address, hidesDust, tip } = view;
  if (record.failed || !sameEvmAddress(record.to, address) || sameEvmAddress(record.from, address)) {
    return [];
  }
  const confirmations = record.confirmations >= 1 ? record.confirmations : depthOf(record.blockNumber, tip);
  const row = evmTransferFrom({ ...etherOf(record, view), confirmations, feeWei: null });
  return hidesDust && isDustTransfer(row, ether) ? [] : [row];
}

function depthOf(blockNumber: number | null, tip: number): number {
  return blockNumber === null || tip < blockNumber ? settledConfirmations : tip - blockNumber + 1;
}

function newestFirst(a: WalletTransfer, b: WalletTransfer): number {
  const later = b.timestamp.getTime() - a.timestamp.getTime();
  return later !== 0 ? later : a.txId < b.txId ? -1 : Number(a.txId > b.txId);
}
