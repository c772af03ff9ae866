import { buildTronCall } from './sign_tron_transaction';
import { tronFeeLimitSun } from './tron_fee_quote';
import { readTronSender, type TronPaymentParts } from './tron_payment_parts';
import type { TronCallEnergy } from './tron_prices';
import type { TronRpc } from './tron_rpc_client';
import { tronSignedBandwidthBytes } from './tron_transaction';

/** A contract call that somebody is going to make. */
export interface TronPlannedCall {
  readonly contract: string;
  /** In hexadecimal, without "0x". */
  readonly data: string;
  /** In sun. */
  readonly callValue?: bigint;
  /** All that it takes, for a call that would fail now because others come before it. */
  readonly energyHint?: bigint;
}

/** The TRX that these calls need together, one after the other, with what they send. */
export async function estimateTronCallsCost(
  parts: TronPaymentParts,
  calls: readonly TronPlannedCall[],
): Promise<bigint> {
  const rpc = await parts.access.rpc();
  const sender = await readTronSender(parts, rpc);
  const { fees, resources } = sender;
  let { freeBandwidth, stakedBandwidth } = resources;
  let total = 0n;
  let energy = -resources.availableEnergy;
  for (const { callValue = 0n, contract, data, energyHint } of calls) {
    const call = { contract, data, callValue: callValue > 0n ? callValue : 0n, isTokenTransfer: false };
    const needed =
      energyHint === undefined
        ? await parts.prices.callEnergy(rpc, sender.address, call)
        : await hintedEnergy(parts, rpc, contract, energyHint);
    energy += needed.caller;
    const raw = buildTronCall(parts, sender, call, tronFeeLimitSun(needed.total, fees));
    const size = BigInt(tronSignedBandwidthBytes(raw));
    if (stakedBandwidth >= size) {
      stakedBandwidth -= size;
    } else if (freeBandwidth >= size) {
      freeBandwidth -= size;
    } else {
      total += size * fees.transactionFeeSun;
    }
    total += call.callValue;
  }
  return energy > 0n ? total + energy * fees.energyFeeSun : total;
}

async function hintedEnergy(
  { access, prices }: TronPaymentParts,
  rpc: TronRpc,
  contract: string,
  total: bigint,
): Promise<TronCallEnergy> {
  const terms = await prices.energyTerms(rpc, contract);
  return { total, caller: await prices.callerEnergy(rpc, access.account().base58, terms, total) };
}
