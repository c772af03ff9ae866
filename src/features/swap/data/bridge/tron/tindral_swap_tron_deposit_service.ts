/*
 * Deposits USDT from TRON and estimates what that costs. A deposit runs from checks that only
 * read, through sealing the note and pricing it at the router, to the approvals, a second pricing
 * and the deposit call itself. The order matters, because the approvals are the first step that
 * spends TRX on chain. An estimate goes through the same pricing and planning with a placeholder
 * note and sends nothing.
 */
import { Env } from '#/config/env';
import { toEip55Address } from '#/core/address/codecs/to_eip55_address';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { ServerException } from '#/core/error/exceptions';
import { NativeFeeShortfallException } from '#/core/error/native_fee_shortfall';
import { InsufficientFundsException, TransactionException } from '#/core/error/transaction_errors';
import { AppLogger } from '#/core/utils/logger';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import type { TronPlannedCall } from '#/core/wallet/tron/estimate_tron_calls_cost';
import { trc20ApproveData } from '#/core/wallet/tron/trc20_call_data';
import type { TronWallet } from '#/core/wallet/tron/tron_wallet';
import type { DeviceClock } from '#/platform/clock/device_clock';
import type {
  BridgeDeposit,
  BridgeDepositReceipt,
  BridgeDepositService,
} from '../../../domain/bridge/bridge_deposit';
import type { BridgeDepositRoute } from '../../../domain/bridge/bridge_deposit_route';
import { TindralDollarBridge } from '../../../domain/bridge/tindral_dollar_bridge';
import type { TronDepositEstimate } from '../../../domain/bridge/tron_deposit_estimate';
import { BridgeApplicationData } from '../bridge_application_data';
import { BridgeDepositChecks } from '../bridge_deposit_checks';
import { DepositOrder, payingWallet, payoutOf, requireAmount, requireFittingNote } from '../deposit_order';
import { approveInSession } from '../send_in_session';
import type { TindralDollarBridgeClient } from '../tindral_dollar_bridge_client';
import { quotedDepositData, requireDelivery, TronBridgeRouter } from './tron_bridge_router';

const usdtOnTron = VerifiedAssets.usdtOnTron.contract ?? '';
const usdtOnEthereum = toEip55Address(VerifiedAssets.usdtOnEthereum.contract ?? '');
const usdtDecimals = 6;

/**
 * Given to each approval on its own, so a reset followed by an approval may wait for two spans of
 * three minutes.
 */
const receiptLimitMs = 180_000;
/** For calls that would fail now, because others come before them. */
const approvalEnergy = 130_000n;
/**
 * Used for the deposit in each plan, because its allowance may still be missing when the cost is
 * estimated.
 */
const depositEnergy = 650_000n;
/** In sun. Deposits need more than other calls may burn. */
const depositFeeLimit = 300_000_000n;
/** As long as the notes of deposits are. */
const placeholderNote = new Uint8Array(760).fill(0x11);

/**
 * `values` stand in the order in which they must be sent, and are empty when the allowance already
 * suffices. The cost plan and the sending loop read the same object, so what is estimated is what
 * is sent.
 */
interface Approvals {
  readonly router: string;
  readonly values: readonly bigint[];
}

/** Pays USDT from TRON into the dollar bridge, by way of Ethereum. */
export class TindralSwapTronDepositService implements BridgeDepositService {
  readonly #client: TindralDollarBridgeClient;
  readonly #clock: DeviceClock;
  readonly #checks: BridgeDepositChecks;
  readonly #openWallet: () => WalletBase | null;

  constructor(
    client: TindralDollarBridgeClient,
    { clock, openWallet }: { readonly clock: DeviceClock; readonly openWallet: () => WalletBase | null },
  ) {
    this.#client = client;
    this.#clock = clock;
    this.#checks = new BridgeDepositChecks(client, clock);
    this.#openWallet = openWallet;
  }

  async executeDeposit(deposit: BridgeDeposit): Promise<BridgeDepositReceipt> {
    requireAmount(deposit);
    const { amount, destination, spendAsset } = deposit;
    const route = tronRoute(deposit);
    const wallet = payingWallet<TronWallet>(
      deposit,
      CoinType.tron,
      'This deposit needs an open TRON wallet session',
    );
    const payout = payoutOf(deposit);
    const owner = await wallet.getAddress();
    const zanoAddress = await this.#checks.verifyDestination(destination, route.symbol);
    const { composer, publicKey, router } = await this.#contracts();
    const chain = new TronBridgeRouter(wallet, { router, token: route.address });
    // Must come before anything is signed: it stops at a paused router or one that sends elsewhere
    // than to `composer`. The size limit is kept until the note exists.
    const mostBytes = await chain.preflight(composer);
    if (payout === 'ZANO') {
      await this.#checks.enforceZanoCap(amount, route);
    }
    if ((await chain.balance(owner)) < amount) {
      throw new InsufficientFundsException('Insufficient USDT balance for this deposit');
    }
    const exact = await this.#checks.exactDepositQuote(deposit, route);
    // The least that may arrive at an exact rate, in units of 6 decimals: an input of 100 USDT
    // with a bridge fee of 0.5 gives 100_000_000 - 500_000 = 99_500_000. Without an exact quote it
    // is 0, which leaves the floor to `quotedDepositData`.
    const minReceived = exact ? exact.inputAtomic(usdtDecimals) - exact.bridgeFeeAtomic(usdtDecimals) : 0n;
    const order = new DepositOrder(deposit, route, this.#clock);
    // Sealed once, before pricing: the router prices the very bytes that are deposited later.
    // `minDaiOut` stays 0 here, while the floor on the USDT that arrives is set in the call data.
    const envelope = await order.seal(
      {
        ethAccount: toEip55Address(composer),
        zanoAddress,
        depositAsset: usdtOnEthereum,
        amountUsdt: amount,
        minDaiOut: 0n,
        sourceChain: 'TRON',
        tronAccount: owner,
      },
      exact,
      { now: this.#clock.now(), publicKey },
    );
    // The length is known only after sealing, and a note that doesn't fit has to stop the deposit
    // before an approval is paid for.
    requireFittingNote(envelope, mostBytes);
    const crossing = { amount, envelope };
    // Runs before and after the approvals. Each run checks the limits anew and builds the fee and
    // the call data from the same answer, so the two can't drift apart.
    const quote = async () => {
      const terms = await chain.quote(crossing);
      requireDelivery(terms, amount, minReceived);
      return { callValue: terms.fee, data: quotedDepositData(crossing, terms, minReceived) };
    };

    const first = await quote();
    const approvals = { router, values: approvalsFor(await chain.allowance(owner), amount) };
    // Counts the approvals and the deposit together, so that the TRX doesn't run out between them.
    // A balance equal to the cost is enough.
    const cost = await wallet.estimateCallsCost(planOf(approvals, first));
    if ((await wallet.trxBalance()) < cost) {
      throw new NativeFeeShortfallException(
        'Not enough TRX for the network fees of this deposit',
        VerifiedAssets.tron,
        cost,
      );
    }
    // One after the other, never at once: the reset to 0 must have succeeded before the new value
    // is sent.
    for (const value of approvals.values) {
      await approve(deposit, wallet, { router, value });
    }
    // A successful receipt isn't taken as proof that the allowance can be read yet, so it is asked
    // for again. Without approvals the first reading was already high enough.
    if (approvals.values.length > 0 && (await chain.allowance(owner)) < amount) {
      throw new TransactionException(
        'The USDT approval has not taken effect yet — nothing was deposited. Try again in a minute',
      );
    }
    // Approvals take minutes, and prices don't wait.
    const latest = await quote();
    // The user's TRX was checked against the first fee. From 10_000_000 sun the fee may rise to
    // 20_000_000, while 20_000_001 stops the deposit. The approvals already made stay in place.
    if (latest.callValue > first.callValue * 2n) {
      throw new TransactionException(
        'The network fee more than doubled while the deposit was being prepared, so nothing was deposited. Try again.',
      );
    }
    const call = {
      ...latest,
      contract: router,
      feeLimitCapSun: depositFeeLimit,
      spendsAsset: spendAsset,
      spendsAmount: amount,
      until: exact?.exactQuoteExpiresAt ?? undefined,
    };
    // Checked again at the last moment, since the approvals may have used up the time for which
    // the exact quote holds.
    if (exact) {
      this.#checks.requireExactQuoteTime(exact);
    }
    // `terms` are spread last, so they win over fields of the same name in `call`. The fee handed
    // on is that of the latest quote, not the first.
    return order.send((terms) => wallet.sendContractCall({ ...call, ...terms }), {
      crossingFee: call.callValue,
      spentAmount: amount,
    });
  }

  /** What a deposit would cost, and how much could go at once. Null: nobody can tell now. */
  async estimate(amount: bigint): Promise<TronDepositEstimate | null> {
    const open = this.#openWallet();
    // A missing wallet fails the coin comparison too, so the cast below is reached only with a
    // TRON wallet.
    if (open?.coin !== CoinType.tron || amount <= 0n) {
      return null;
    }
    const wallet = open as TronWallet;
    // Taken from the configuration, so an estimate needs no answer from the bridge. A deposit uses
    // the router that the bridge names, once it is recognised.
    const router = Env.bridgeTronRouter;
    try {
      const owner = await wallet.getAddress();
      const chain = new TronBridgeRouter(wallet, { router, token: usdtOnTron });
      const crossing = { amount, envelope: placeholderNote };
      const [quote, allowance] = await Promise.all([chain.quote(crossing), chain.allowance(owner)]);
      const data = quotedDepositData(crossing, quote, 0n);
      const approvals = { router, values: approvalsFor(allowance, amount) };
      const networkFee = await wallet.estimateCallsCost(planOf(approvals, { data, callValue: quote.fee }));
      // `requireDelivery` isn't called here, so an amount above `max` still gets an estimate and
      // the caller can compare the two. `maxAmount` is the router's limit and doesn't consider the
      // balance.
      return { networkFee, maxAmount: quote.max };
    } catch (error) {
      AppLogger.d(`Bridge TRON deposit not estimated: ${error}`);
      return null;
    }
  }

  async #contracts() {
    const named = new BridgeApplicationData(await this.#client.fetchApplicationData());
    if (!named.hasTronDeposit) {
      throw new ServerException('The bridge did not answer with its TRON deposit contract and key');
    }
    // The bridge's answer alone doesn't decide where money goes: a router that the lookup doesn't
    // recognise ends the deposit.
    const router = TindralDollarBridge.knownTronDepositRouter(named.tronDepositRouter);
    if (!router) {
      throw new ServerException(
        'The bridge named a TRON deposit contract this version of the wallet does not know — nothing was deposited. Update the app and try again',
      );
    }
    return { router, composer: named.usdt0Composer, publicKey: named.noteKey };
  }
}

function tronRoute({ from, to }: BridgeDeposit): BridgeDepositRoute {
  const route = TindralDollarBridge.depositRouteFor(from, to);
  // Covers both a pair without a route and a pair whose route starts on another chain.
  if (route?.chain !== 'TRON') {
    throw new TransactionException(`The bridge does not take ${from.displayTicker} deposits from TRON`);
  }
  return route;
}

/** USDT takes no other way from one allowance to another than by way of 0. */
function approvalsFor(allowance: bigint, amount: bigint): readonly bigint[] {
  // For an amount of 50, an allowance of 50 needs no call, 20 needs 0 and then 50, and 0 needs
  // just 50.
  if (allowance >= amount) {
    return [];
  }
  return allowance > 0n ? [0n, amount] : [amount];
}

function planOf(
  { router, values }: Approvals,
  deposit: Pick<TronPlannedCall, 'callValue' | 'data'>,
): readonly TronPlannedCall[] {
  // Only an approval after a reset gets a hint: tried now, it would meet the old allowance. The
  // first call can be tried as things stand. The deposit comes last, as it depends on the others.
  return [
    ...values.map((value, place) => ({
      contract: usdtOnTron,
      data: trc20ApproveData(router, value),
      ...(place > 0 && { energyHint: approvalEnergy }),
    })),
    { contract: router, ...deposit, energyHint: depositEnergy },
  ];
}

async function approve(
  { payment }: BridgeDeposit,
  wallet: TronWallet,
  { router, value }: { readonly router: string; readonly value: bigint },
): Promise<void> {
  const label = value === 0n ? 'allowance reset' : 'approval';
  const data = trc20ApproveData(router, value);
  const { isSuccess } = await approveInSession(payment, {
    name: `The USDT ${label}`,
    send: () => wallet.sendContractCall({ contract: usdtOnTron, data, purpose: 'approval' }),
    receipt: (txId) => wallet.waitForReceipt(txId, receiptLimitMs),
  });
  // A transaction can be included in a block and still fail, so having a receipt isn't enough.
  // Throwing here also ends the caller's loop before the next approval.
  if (!isSuccess) {
    throw new TransactionException(`The USDT ${label} failed on chain — nothing was deposited`);
  }
}
