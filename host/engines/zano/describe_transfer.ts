import { zanoAssetId } from '#/core/assets/zano_asset_id';
import type { Coin, Transaction } from './transaction';

interface Movement {
  readonly amount: bigint;
  readonly asset_id: string;
  readonly is_income: boolean;
}

/** A transaction as the history of one of its addresses tells it. */
export function describeTransfer(transaction: Transaction, address: string, chainHeight: number) {
  const { id, time, height, fee, comment, paymentId, inputs, outputs, size } = transaction;
  const movements = movementsOf(transaction, address);
  return {
    tx_hash: id,
    tx_blob_size: size,
    timestamp: Math.floor(time.getTime() / 1000),
    height: height > chainHeight ? 0 : height,
    fee,
    comment,
    payment_id: paymentId,
    is_income: movements[0]?.is_income ?? true,
    is_service: false,
    is_mining: false,
    remote_addresses: remoteAddressesOf(transaction, address),
    employed_entries: { spent: entriesOf(inputs, address), receive: entriesOf(outputs, address) },
    subtransfers: movements,
  };
}

/**
 * What came in and what went out, one for each asset. The fee is no part of a payment in ZANO, but stands for itself
 * beside one of another asset. Where nothing moved but the fee, nothing went out.
 */
function movementsOf({ inputs, outputs, fee, payer }: Transaction, address: string): readonly Movement[] {
  const paidFee = payer === address ? fee : 0n;
  const gains = new Map<string, bigint>([[zanoAssetId, paidFee]]);
  const add = ({ assetId, amount }: Coin, sign: bigint) =>
    gains.set(assetId, (gains.get(assetId) ?? 0n) + sign * amount);
  for (const coin of inputs.filter(({ owner }) => owner === address)) {
    add(coin, -1n);
  }
  for (const coin of outputs.filter(({ owner }) => owner === address)) {
    add(coin, 1n);
  }
  const moved = [...gains].filter(([, gain]) => gain !== 0n);
  const movements = moved.map(([id, gain]) => movement(id, gain > 0n ? gain : -gain, gain > 0n));
  const hasSentZano = movements.some((one) => one.asset_id === zanoAssetId && !one.is_income);
  if (paidFee === 0n || hasSentZano) {
    return movements;
  }
  return [...movements, movement(zanoAssetId, movements.length === 0 ? 0n : paidFee, false)];
}

function movement(assetId: string, amount: bigint, isIncome: boolean): Movement {
  return { amount, asset_id: assetId, is_income: isIncome };
}

function remoteAddressesOf(transaction: Transaction, address: string): readonly string[] {
  const { payer, outputs, showsPayer, showsReceivers } = transaction;
  if (payer !== address) {
    return payer && showsPayer ? [payer] : [];
  }
  const receivers = outputs.map(({ owner }) => owner).filter((owner) => owner !== address);
  return showsReceivers ? [...new Set(receivers)] : [];
}

/** Entry 0 of those that were spent belongs to who made the transaction. */
function entriesOf(coins: readonly Coin[], address: string) {
  return coins.flatMap(({ owner, assetId, amount }, index) =>
    owner === address ? [{ index, asset_id: assetId, amount }] : [],
  );
}
