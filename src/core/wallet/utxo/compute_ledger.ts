import type { WalletTransfer } from '../wallet_transfer';
import type { AddressScript } from './address_script';
import { bitcoinTransferFrom, confirmationsAt } from './bitcoin_transfer_from';
import { outpoint, type ParsedTransaction, type TransactionOutput } from './parsed_transaction';
import type { UtxoCoin } from './utxo_coin';
import type { UtxoLedger } from './utxo_ledger';

/** The network lets a miner spend a reward once this many blocks have been built on it. */
const rewardDepth = 100;

export interface LedgerInput {
  readonly assetId: string;
  /** By id. */
  readonly transactions: ReadonlyMap<string, ParsedTransaction>;
  /** By their script in hexadecimal. */
  readonly scripts: ReadonlyMap<string, AddressScript>;
  /** By id; one that is missing or below 1 is unconfirmed. */
  readonly heights: ReadonlyMap<string, number>;
  /** By height, in seconds. */
  readonly blockTimes: ReadonlyMap<number, number>;
  /** By id, in seconds. */
  readonly firstSeen: ReadonlyMap<string, number>;
  readonly tipHeight: number;
  readonly now: Date;
}

interface OwnedOutput extends TransactionOutput {
  readonly txid: string;
  readonly index: number;
  readonly owner: AddressScript;
  readonly isReward: boolean;
}

/** Reads coins and transfers out of the transactions of a wallet. */
export function computeLedger(input: LedgerInput): UtxoLedger {
  const owned = ownedOutputs(input);
  const spent = new Set([...input.transactions.values()].flatMap(({ inputs }) => inputs));
  const coins = [...owned].flatMap(([name, output]) => (spent.has(name) ? [] : [coinOf(input, output)]));
  const transfers = [...input.transactions].flatMap(([txid, transaction]) => {
    const transfer = transferOf(input, owned, txid, transaction);
    return transfer ? [transfer] : [];
  });
  return { coins, transfers: transfers.sort(newestFirst) };
}

/** What becomes of a ledger when blocks come that have nothing for the wallet. Thousands of payments are computed only once. */
export function laterLedger(
  { coins, transfers }: UtxoLedger,
  heights: ReadonlyMap<string, number>,
  tipHeight: number,
): UtxoLedger {
  return {
    coins: coins.map((coin) =>
      coin.isImmature ? { ...coin, isImmature: isYoungReward(coin.height, tipHeight) } : coin,
    ),
    transfers: transfers.map((transfer) => {
      const height = heights.get(transfer.txId) ?? 0;
      return transfer.copyWith({ confirmations: confirmationsAt(height > 0 ? height : null, tipHeight) });
    }),
  };
}

function ownedOutputs({ scripts, transactions }: LedgerInput): Map<string, OwnedOutput> {
  const owned = new Map<string, OwnedOutput>();
  for (const [txid, { inputs, outputs }] of transactions) {
    for (const [index, output] of outputs.entries()) {
      const owner = scripts.get(output.script);
      if (owner) {
        owned.set(outpoint(txid, index), { ...output, txid, index, owner, isReward: inputs.length === 0 });
      }
    }
  }
  return owned;
}

function coinOf({ heights, tipHeight }: LedgerInput, output: OwnedOutput): UtxoCoin {
  const { hasTokens, index, isReward, owner, txid, value } = output;
  const height = heights.get(txid) ?? 0;
  const isImmature = isReward && isYoungReward(height, tipHeight);
  return { txid, index, value, height, script: owner, hasTokens, isImmature };
}

function isYoungReward(height: number, tipHeight: number): boolean {
  return height < 1 || tipHeight + 1 - height < rewardDepth;
}

/** Null when it moved none of the wallet's money, such as one that moves tokens only. */
function transferOf(
  { assetId, blockTimes, firstSeen, heights, now, tipHeight }: LedgerInput,
  owned: ReadonlyMap<string, OwnedOutput>,
  txid: string,
  { inputs, outputs }: ParsedTransaction,
): WalletTransfer | null {
  const spent = inputs.flatMap((name) => owned.get(name) ?? []);
  const sent = sumOf(spent.filter(({ hasTokens }) => !hasTokens));
  const received = sumOf(
    outputs.filter(({ hasTokens }, index) => !hasTokens && owned.has(outpoint(txid, index))),
  );
  if (sent === 0n && received === 0n) {
    return null;
  }
  const isOwn = inputs.length > 0 && spent.length === inputs.length;
  const height = heights.get(txid) ?? 0;
  const isConfirmed = height > 0;
  const seconds = (isConfirmed ? blockTimes.get(height) : undefined) ?? firstSeen.get(txid);
  return bitcoinTransferFrom({
    assetId,
    txid,
    height: isConfirmed ? height : null,
    tipHeight,
    time: seconds === undefined ? now : new Date(seconds * 1000),
    fee: isOwn ? sumOf(spent) - sumOf(outputs) : null,
    received,
    sent,
  });
}

function sumOf(outputs: readonly TransactionOutput[]): bigint {
  return outputs.reduce((sum, { value }) => sum + value, 0n);
}

/** What waits to be mined comes before all others. */
export function newestFirst(a: WalletTransfer, b: WalletTransfer): number {
  return (
    Math.min(a.confirmations, 1) - Math.min(b.confirmations, 1) ||
    b.timestamp.getTime() - a.timestamp.getTime() ||
    (a.txId < b.txId ? -1 : 1)
  );
}
