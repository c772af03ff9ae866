/*
 * Carries one deposit from the user's order to a sent transaction. Checks of the order, the
 * destination, the contracts and the price come first, then the note is sealed, then a token is
 * approved if needed, and the deposit itself leaves last. That order matters: until the approval
 * nothing costs a fee, and the deadline is set only after it. What was found out travels in a
 * Place and the agreed numbers in Terms, so the service itself holds no state of a deposit and a
 * failed try can start again from the top.
 */
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import { ServerException } from '#/core/error/exceptions';
import { NativeFeeShortfallException } from '#/core/error/native_fee_shortfall';
import {
  ContractRevertException,
  InsufficientFundsException,
  TransactionException,
} from '#/core/error/transaction_errors';
import { erc20ApproveCallData } from '#/core/wallet/accounts/erc20_call_data';
import type { EvmWallet } from '#/core/wallet/evm/evm_wallet';
import { weiFromGwei } from '#/core/wallet/evm/gwei';
import type { DeviceClock } from '#/platform/clock/device_clock';
import {
  type BridgeDeposit,
  BridgeDepositBelowMarketException,
  type BridgeDepositReceipt,
  type BridgeDepositService,
} from '../../../domain/bridge/bridge_deposit';
import { BridgeDepositRoute } from '../../../domain/bridge/bridge_deposit_route';
import { depositGasCeiling } from '../../../domain/bridge/deposit_gas_ceiling';
import { figure } from '../../../domain/bridge/figure';
import { TindralDollarBridge } from '../../../domain/bridge/tindral_dollar_bridge';
import { wholeUnits } from '../bridge_amounts';
import { BridgeApplicationData } from '../bridge_application_data';
import { BridgeDepositChecks } from '../bridge_deposit_checks';
import type { RsaPublicKey } from '../bridge_deposit_envelope';
import { type BridgeExactEstimate, daiPerUsdcUnit, quoteDoesNotMatch } from '../bridge_exact_estimate';
import { DepositOrder, payingWallet, payoutOf, requireAmount, requireFittingNote } from '../deposit_order';
import { approveInSession } from '../send_in_session';
import type { TindralDollarBridgeClient } from '../tindral_dollar_bridge_client';
import { EthereumBridgeRouter } from './ethereum_bridge_router';
import { depositCallData } from './ethereum_router_calls';
import { explainRevert } from './explain_revert';
import { liveDepositRoute } from './live_deposit_route';

type PayingWallet = Pick<
  EvmWallet,
  'callContract' | 'estimateFeeRates' | 'getAddress' | 'getBalances' | 'sendContractCall' | 'waitForReceipt'
>;

/** A deposit under way, with what was found out about it. */
interface Place {
  readonly deposit: BridgeDeposit;
  readonly wallet: PayingWallet;
  /** The wallet's address. */
  readonly owner: string;
  /**
   * The built-in route, with the pool's fee and tick spacing from the bridge's list where that
   * could be read.
   */
  readonly route: BridgeDepositRoute;
  /**
   * One of the contracts the wallet knows. Approvals name it as spender, and the deposit goes to
   * it.
   */
  readonly router: string;
  readonly chain: EthereumBridgeRouter;
}

/**
 * The amount that leaves and the least it may bring. The same figures go into the sealed note and
 * the call data, so they must not change once the note is sealed.
 */
interface Terms {
  /** At an exact rate USDC leaves only as much as is needed. */
  readonly spent: bigint;
  readonly minUsdcOut: bigint;
  readonly exact: BridgeExactEstimate | null;
}

const ether = nativeAsset(CoinType.ethereum);
/**
 * Serves twice: as the gas limit fallback of an approval and as its share in the check for enough
 * ether.
 */
const approvalGas = 70_000n;
const lifeSeconds = 600;
/**
 * 10,000 is the whole, so a floor of 9,950 keeps 99.5%: 100,000,000 units become 99,500,000.
 */
const basisPoints = 10_000n;
/** What is left of a token after its swap, and of the bridge's own price for ether. */
const tokenFloor = 9_950n;
const etherFloor = 9_900n;
/** Below that, a swap gives away money. */
const marketFloor = 9_700n;

/**
 * Pays USDC, USDT and ether into the dollar bridge. What the bridge's API says can stop a deposit. It never decides alone
 * where money goes, or how little may come back.
 */
export class TindralSwapDepositService implements BridgeDepositService {
  readonly #client: TindralDollarBridgeClient;
  readonly #clock: DeviceClock;
  readonly #checks: BridgeDepositChecks;

  constructor(client: TindralDollarBridgeClient, clock: DeviceClock) {
    this.#client = client;
    this.#clock = clock;
    this.#checks = new BridgeDepositChecks(client, clock);
  }

  async executeDeposit(deposit: BridgeDeposit): Promise<BridgeDepositReceipt> {
    requireAmount(deposit);
    const wallet = payingWallet<EvmWallet>(
      deposit,
      CoinType.ethereum,
      'Bridge deposits need an open Ethereum wallet session',
    );
    // Both of these can refuse the order from what is built in, before the bridge or the chain is
    // asked.
    const known = builtInRoute(deposit);
    const payout = payoutOf(deposit);
    const owner = await wallet.getAddress();
    const zanoAddress = await this.#checks.verifyDestination(deposit.destination, known.symbol);
    const { publicKey, router } = await this.#contracts();
    const route = await liveDepositRoute(this.#client, known);
    if (payout === 'ZANO') {
      await this.#checks.enforceZanoCap(deposit.amount, route);
    }
    const chain = new EthereumBridgeRouter(wallet, router);
    const place: Place = { deposit, wallet, owner, route, router, chain };
    // Asked before pricing and approving, so a paused bridge costs the user no fee.
    const mostBytes = await chain.preflight();
    const { exact, minUsdcOut, spent } = await this.#termsOf(place);
    // Takes the minimum from USDC's 6 decimals to DAI's 18. Both minimums of the call thus come
    // from one number.
    const minDaiOut = minUsdcOut * daiPerUsdcUnit;
    const order = new DepositOrder(deposit, route, this.#clock);
    const envelope = await order.seal(
      {
        ethAccount: owner,
        zanoAddress,
        depositAsset: route.address,
        amountUsdt: spent,
        minDaiOut,
        sourceChain: 'ETHEREUM',
        tronAccount: null,
      },
      exact,
      { now: this.#clock.now(), publicKey },
    );
    // The size is known only after sealing, and must be checked before an approval is paid for.
    requireFittingNote(envelope, mostBytes);
    if (!BridgeDepositRoute.isNative(route)) {
      await this.#ensureAllowance(place, spent, exact);
    }
    // Must follow the approval, which can take minutes and would otherwise use up the ten minutes
    // the deposit has.
    const deadline = this.#deadlineFor(exact);
    const data = depositCallData({
      route,
      amount: spent,
      minUsdcOut,
      minDaiOut,
      beneficiary: owner,
      envelope,
      deadline,
    });
    const call = {
      to: router,
      data,
      gasLimitFallback: depositGasCeiling,
      spendsAsset: deposit.spendAsset,
      spendsAmount: spent,
      until: Number(deadline) * 1000, // Later the contract refuses it, and takes its fee all the same.
      ...(BridgeDepositRoute.isNative(route) && { valueWei: spent }),
    };
    // The order's own terms are spread last and win over the fields of the call. Only a revert is
    // reworded; other errors, such as a doubt about the broadcast, pass through unchanged.
    return order
      .send((terms) => wallet.sendContractCall({ ...call, ...terms }), { spentAmount: spent })
      .catch((error) => {
        throw error instanceof ContractRevertException ? explainRevert(error) : error;
      });
  }

  async #contracts(): Promise<{ readonly publicKey: RsaPublicKey; readonly router: string }> {
    const named = new BridgeApplicationData(await this.#client.fetchApplicationData());
    if (!named.isComplete) {
      throw new ServerException('The bridge did not answer with its contracts and key');
    }
    // The bridge's answer only selects among the known contracts. An unknown one ends the deposit
    // before any approval.
    const router = TindralDollarBridge.knownDepositRouter(named.routerContractV2);
    if (!router) {
      throw new ServerException(
        'The bridge named a deposit contract this version of the wallet does not know — nothing was deposited. Update the app and try again',
      );
    }
    return { router, publicKey: named.noteKey };
  }

  async #termsOf(place: Place): Promise<Terms> {
    const { deposit, route } = place;
    const { amount } = deposit;
    const exact = await this.#checks.exactDepositQuote(deposit, route);
    // Only a USDC deposit at an exact rate shrinks to what is needed. The other routes swap the
    // full amount, even at an exact rate.
    const spent = exact && BridgeDepositRoute.isPsmDirect(route) ? exact.inputAtomic(route.decimals) : amount;
    const minUsdcOut = exact?.minUsdcOut ?? (await this.#minUsdcOut(route, spent));
    // Ether has no fixed worth in dollars, so its minimum is held against the market. A token's
    // minimum is compared with the amount itself, and only when it came from the bridge: the one
    // computed here already keeps 99.5% or more.
    if (BridgeDepositRoute.isNative(route)) {
      await this.#holdToMarket(place, spent, minUsdcOut);
    } else if (exact && !isSoundMinimum(route, spent, minUsdcOut)) {
      throw quoteDoesNotMatch();
    }
    return { exact, spent, minUsdcOut };
  }

  /** What the swap within the router may bring at least, in USDC. */
  async #minUsdcOut(route: BridgeDepositRoute, spent: bigint): Promise<bigint> {
    // One unit of the token is counted as one unit of USDC. USDC itself is not swapped and keeps
    // its full amount.
    if (!BridgeDepositRoute.isNative(route)) {
      return BridgeDepositRoute.isPsmDirect(route) ? spent : (spent * tokenFloor) / basisPoints;
    }
    const answer = await this.#client.fetchFeeEstimate({
      amount: wholeUnits(spent, route.decimals),
      inputAsset: route.symbol,
      inputNetwork: route.chain,
      outputNetwork: 'ZANO',
    });
    const output = figure(answer.estimatedOutput) ?? 0;
    const rate = figure(answer.rateApplied) ?? 0;
    // The lines below work back from the output to the value before the fee. With a rate of 0.99
    // and a cap of 1,000, outputs up to 990 are divided by the rate, so 495 gives 500. Above that
    // the fee stays at 10, so 1,490 gives 1,490 - 990 + 1,000 = 1,500.
    const cap = figure(answer.feeCapThreshold);
    // The fee grows up to the cap, and beyond it the output with the value.
    const value = cap === null || output <= cap * rate ? output / rate : output - cap * rate + cap;
    // Unreadable figures arrive here as 0. The check must come before BigInt, which throws on NaN
    // and Infinity.
    if (output <= 0 || rate <= 0 || !Number.isFinite(value)) {
      throw new ServerException(`The bridge could not price this ${route.symbol} deposit`);
    }
    // Rounds down to USDC's six decimals, so a value under a millionth of a dollar becomes 0 and
    // is refused.
    const usdc = BigInt(Math.floor(value * 1e6));
    if (usdc <= 0n) {
      throw new ServerException('The bridge priced this deposit at zero — try a larger amount');
    }
    return (usdc * etherFloor) / basisPoints;
  }

  async #holdToMarket({ chain, deposit }: Place, spent: bigint, bridgeValue: bigint): Promise<void> {
    const marketValue = await chain.marketUsdcValue(spent, this.#clock.now());
    const accepted = deposit.acceptedBridgeValue;
    // The value compared is the minimum that will be enforced, not the expected output. At a
    // market value of 3,000 USDC it must reach 2,910. An unknown market price lets the deposit go
    // on.
    const isFair = marketValue === null || bridgeValue >= (marketValue * marketFloor) / basisPoints;
    // A user's consent covers the accepted value and better ones; if the bridge's value has since
    // dropped below it, the exception is thrown again.
    if (!isFair && (accepted === null || bridgeValue < accepted)) {
      throw new BridgeDepositBelowMarketException({ bridgeValue, marketValue });
    }
  }

  async #ensureAllowance(place: Place, spent: bigint, exact: BridgeExactEstimate | null): Promise<void> {
    const { chain, deposit, owner, route } = place;
    const balance = await chain.balance(route.address, owner);
    // An unreadable balance does not stop the deposit.
    if (balance !== null && balance < spent) {
      throw new InsufficientFundsException(`Insufficient ${route.symbol} balance for this deposit`);
    }
    const allowance = await chain.allowance(route.address, owner);
    if (allowance >= spent) {
      return;
    }
    // Such a token does not let one nonzero allowance replace another, so it goes through zero
    // first, which takes a second transaction.
    const isReset = route.requiresZeroReset && allowance > 0n;
    // Covers the approvals still to come and the deposit after them: 70,000 gas for one approval,
    // 140,000 with a reset, on top of the deposit's ceiling.
    await requireEther(place, depositGasCeiling + approvalGas * (isReset ? 2n : 1n));
    if (isReset) {
      await approve(place, 0n, 'allowance reset');
    }
    // Approves just the amount of this deposit. The allowance is then read again, because the
    // deposit can only draw what the chain shows.
    await approve(place, spent, 'approval');
    // That took minutes.
    if ((await chain.allowance(route.address, owner)) < spent) {
      throw new TransactionException(
        'The token approval has not taken effect yet — nothing was deposited. Try again in a minute',
      );
    }
    // Without an exact rate this is undefined, not null, and the step is skipped. The new quote is
    // not used, since the note is already sealed with the old terms; the call is made because it
    // throws when the amount no longer covers the price.
    if (exact?.exactQuote === null) {
      // Only a signed price is still the same.
      await this.#checks.exactDepositQuote({ ...deposit, amount: spent }, route);
    }
  }

  /** In seconds since the epoch. Nothing is swapped later than that. */
  #deadlineFor(exact: BridgeExactEstimate | null): bigint {
    if (exact) {
      this.#checks.requireExactQuoteTime(exact);
    }
    // The clock counts milliseconds, the contract seconds.
    const usual = Math.trunc(this.#clock.now() / 1000) + lifeSeconds;
    const end = exact?.exactQuoteExpiresAt ?? null;
    // The earlier end wins, rounded down so that the deadline never outlasts the quote. At second
    // 1,000,000 a quote ending at 1,000,240,900 ms gives 1,000,240 instead of 1,000,600.
    return BigInt(end === null ? usual : Math.min(usual, Math.trunc(end / 1000)));
  }
}

function builtInRoute({ from }: BridgeDeposit): BridgeDepositRoute {
  const route = TindralDollarBridge.depositRouteOf(from);
  if (!route) {
    throw new TransactionException(`The bridge does not take ${from.displayTicker} deposits`);
  }
  if (route.chain === 'TRON') {
    throw new TransactionException(`${from.displayTicker} on TRON is deposited from a TRON wallet`);
  }
  return route;
}

/** At a fixed rate only the bridge's number protects the swap. Dollars that go in come out as dollars. */
function isSoundMinimum(route: BridgeDepositRoute, spent: bigint, minUsdcOut: bigint): boolean {
  const isPossible = !BridgeDepositRoute.isPsmDirect(route) || minUsdcOut <= spent;
  // Multiplying both sides avoids the rounding of a division. For 100,000,000 units spent, the
  // minimum must be at least 97,000,000.
  return isPossible && minUsdcOut * basisPoints >= spent * marketFloor;
}

/** An approval costs a fee, and is for nothing when there is too little left for the deposit. */
async function requireEther({ wallet }: Place, gas: bigint): Promise<void> {
  const [balances, { normal }] = await Promise.all([wallet.getBalances(), wallet.estimateFeeRates()]);
  const balance = balances.get(ether.id);
  // If the wallet reports no ether entry at all, the check is passed over. At 2 gwei, one
  // approval's 70,000 gas adds 0.00014 ETH to what is required.
  if (balance && balance.total < gas * weiFromGwei(normal)) {
    throw new NativeFeeShortfallException('Not enough ETH to cover the network fees of this deposit', ether);
  }
}

async function approve(
  { deposit, route, router, wallet }: Place,
  value: bigint,
  label: string,
): Promise<void> {
  const data = erc20ApproveCallData(value, router);
  // Waits for the receipt, so a reset is mined before the approval that follows it. If the app
  // locks or another wallet opens meanwhile, the deposit ends here.
  const { isSuccess } = await approveInSession(deposit.payment, {
    name: `The token ${label}`,
    send: () => wallet.sendContractCall({ to: route.address, data, gasLimitFallback: approvalGas }),
    receipt: (hash) => wallet.waitForReceipt(hash),
  });
  // A mined transaction can still have failed. Throwing here keeps the deposit from being sent.
  if (!isSuccess) {
    throw new TransactionException(`The token ${label} failed on-chain — nothing was deposited`);
  }
}
