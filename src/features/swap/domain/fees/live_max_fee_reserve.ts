import { nativeAsset } from '#/core/assets/native_asset';
import type { CoinName, CoinType } from '#/core/coins/coin_type';
import { EthereumProtocol, MoneroProtocol, ZanoProtocol, ZcashProtocol } from '#/core/money/coin_protocol';
import { AppLogger } from '#/core/utils/logger';
import { bitcoinCashSendSize } from '#/core/wallet/bitcoin_cash/bitcoin_cash_send_size';
import { weiFromGwei } from '#/core/wallet/evm/gwei';
import type { PendingTransaction } from '#/core/wallet/pending_transaction';
import type { RatePricedEngineOps } from '#/core/wallet/wallet_capabilities';
import { depositGasCeiling } from '../bridge/deposit_gas_ceiling';
import { feeProbeAddressFor } from './fee_probe_address_for';

export interface WholeBalance {
  readonly coin: CoinType;
  /** Null: not known. */
  readonly balance: bigint | null;
  readonly ownAddress: string;
  /** Null: the wallet's fees don't depend on a rate. */
  readonly ratePriced: RatePricedEngineOps | null;
  /** It goes into the dollar bridge's contract. */
  readonly bridgeDeposit?: boolean;
  /** Who asks, for the log. */
  readonly logTag?: string;
}

/** A payment of everything as the wallet would make it now. */
interface WholePayment {
  readonly amount: bigint;
  readonly fee: bigint;
  /** Ethereum. */
  readonly gasLimit: bigint | null;
}

interface ReserveRule {
  /** For a wallet that has no rates. Null: none of the coin's wallets has any. */
  readonly usualRate: number | null;
  /** Whether the draft pays to the wallet itself, so that it has to know its address. */
  readonly paysItself?: boolean;
  /** What stands in for the draft, in the log's words. */
  readonly fallback: string;
  readonly fromDraft: (draft: WholePayment, rate: number, balance: bigint) => bigint;
  readonly fixed: (rate: number) => bigint;
}

const ethereumGas = 300_000n;
const largestBitcoinSend = 300;
const bitcoinMargin = 50;
const zcashMargin = 10_000n;
const bitcoinCashInputs = 20;
const longestOutputScript = 35;
const bitcoinCashRate = 5;
const bitcoinCashMargin = 10;

const rules: Partial<Record<CoinName, ReserveRule>> = {
  bitcoin: {
    usualRate: 4,
    paysItself: true,
    fallback: 'BTC MAX drain draft failed, falling back to a vsize estimate',
    fromDraft: ({ fee }, rate) => fee + roundedUp(rate * bitcoinMargin),
    fixed: (rate) => roundedUp(rate * largestBitcoinSend),
  },
  ethereum: {
    usualRate: 2,
    fallback: 'ETH MAX transfer draft failed, falling back to a fixed gas estimate',
    fromDraft: ({ gasLimit }, rate) => gasCost(gasLimit ?? ethereumGas, rate),
    fixed: (rate) => gasCost(ethereumGas, rate),
  },
  zcash: {
    usualRate: null,
    paysItself: true,
    fallback: 'ZEC MAX sweep draft failed, falling back to a fixed action estimate',
    fromDraft: ({ amount }, _, balance) => larger(balance - amount, 0n) + zcashMargin,
    fixed: () => ZcashProtocol.zip317Fee,
  },
  tron: {
    usualRate: null,
    fallback: 'TRX MAX sweep draft failed, falling back to a fixed reserve',
    fromDraft: ({ amount, fee }, _, balance) => larger(balance - amount, fee),
    fixed: () => 2_000_000n,
  },
  bitcoinCash: {
    usualRate: bitcoinCashRate,
    paysItself: true,
    fallback: 'BCH MAX sweep draft failed, falling back to a fixed input estimate',
    fromDraft: ({ amount, fee }, rate, balance) =>
      larger(balance - amount, fee) + roundedUp(rate * bitcoinCashMargin),
    fixed: () => BigInt(bitcoinCashSendSize(bitcoinCashInputs, [longestOutputScript]) * bitcoinCashRate),
  },
};

const fixedReserves: Partial<Record<CoinName, bigint>> = {
  zano: ZanoProtocol.feeAtomic,
  monero: MoneroProtocol.maxFeeReserveAtomic,
  solana: 1_000_000n,
};

/** What has to stay in the wallet for the fee when all of the coin is swapped. */
export async function liveMaxFeeReserve(whole: WholeBalance): Promise<bigint> {
  const { bridgeDeposit = false, coin, logTag = 'Swap', ratePriced } = whole;
  const rule = rules[coin.name];
  if (!rule) {
    return fixedReserves[coin.name] ?? 0n;
  }
  const hasRates = ratePriced !== null && rule.usualRate !== null;
  const rate = hasRates ? (await ratePriced.estimateFeeRates()).normal : (rule.usualRate ?? 0);
  if (bridgeDeposit && coin.name === 'ethereum') {
    return gasCost(depositGasCeiling, rate);
  }
  if (!ratePriced || (rule.paysItself && whole.ownAddress.trim() === '')) {
    return rule.fixed(rate);
  }
  try {
    return rule.fromDraft(await draftOf(whole, ratePriced, rate), rate, whole.balance ?? 0n);
  } catch (error) {
    AppLogger.w(`${logTag}: ${rule.fallback}: ${error}`);
    return rule.fixed(rate);
  }
}

/** The wallet keeps coins back for a draft until it is discarded. */
async function draftOf(
  { balance, coin, ownAddress }: WholeBalance,
  ratePriced: RatePricedEngineOps,
  feeRate: number,
): Promise<WholePayment> {
  const draft = await ratePriced.buildRatePricedTransfer({
    amount: larger(balance ?? 0n, 1n),
    asset: nativeAsset(coin),
    destination: feeProbeAddressFor(coin, ownAddress),
    feeRate,
    sweep: true,
  });
  const { amount, fee } = draft;
  await draft.discard();
  return { amount, fee, gasLimit: gasLimitOf(draft) };
}

function gasLimitOf(draft: PendingTransaction): bigint | null {
  return 'gasLimit' in draft && typeof draft.gasLimit === 'bigint' ? draft.gasLimit : null;
}

/** The base fee may double until the payment leaves. */
function gasCost(gas: bigint, gwei: number): bigint {
  return gas * (weiFromGwei(gwei * 2) + EthereumProtocol.minPriorityFeeWei);
}

function roundedUp(amount: number): bigint {
  return BigInt(Math.ceil(amount));
}

function larger(a: bigint, b: bigint): bigint {
  return a > b ? a : b;
}
