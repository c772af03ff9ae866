/*
 * Gives a Zano address lasting deposit addresses on other chains and makes an order in tdUSD of
 * each payment that arrives there. Registering creates a depositor or finds the one already known.
 * Payments are noticed in look, which adds an order for each transaction it has not met before;
 * the answers to requests are then read from those orders. Until look has run, a payment does not
 * show up in them.
 */
import { randomUUID } from 'node:crypto';
import { readPracticeAddress } from '#/core/address/codecs/practice_zano_address';
import { DirectDepositAsset } from '#/core/direct_deposit/direct_deposit_asset';
import { atomicToDecimal } from '#/core/money/atomic_to_decimal';
import { CuratedSwapAssets } from '#/core/swaps/curated_swap_assets';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import type { DeskParts } from './provider_desk';
import type { SwapOrder } from './swap_order';
import { SwapRefusal, type SwapRequest, type SwapRoutes } from './swap_request';
import { receivedAt, swapSideOf } from './swap_side';
import { unheldAddress } from './unheld_address';
import { unlessAway } from './unless_away';

interface Depositor {
  readonly id: string;
  readonly zanoAddress: string;
  /** By the codes of assets. */
  readonly addresses: Readonly<Record<string, string>>;
  /** By the ids of the deposits. */
  readonly swaps: Map<string, { readonly order: SwapOrder; readonly since: number }>;
}

const fee = { base_percent: 0.75, markup_bps: 200, floor_usd: 0.3 };
/**
 * In hundredths of a percent: 0.75 percent is 75, and the markup of 200 makes 275. Nothing ties
 * this to the fee told above, so change both together.
 */
const feeBps = 275;
/** Smaller deposits go back. */
const leastDollars = 5;

/** Gives each Zano address addresses on other chains. Whatever arrives there, and how often, comes back as tdUSD. */
export class DepositPartnerDesk {
  readonly #parts: DeskParts;
  /** By Zano address. */
  readonly #depositors = new Map<string, Depositor>();

  constructor(parts: DeskParts) {
    this.#parts = parts;
  }

  readonly routes: SwapRoutes = {
    'partner/health': () => ({ up: true }),
    'partner/users': (request) => this.#register(request),
    'partner/user': (request) => this.#withDepositor(request, (depositor) => this.#describe(depositor)),
    'partner/expect-deposit': (request) => this.#withDepositor(request, () => ({})),
  };

  /** Takes what came in since the last time. */
  async look(): Promise<void> {
    for (const depositor of this.#depositors.values()) {
      for (const { code } of DirectDepositAsset.values) {
        await this.#lookAt(depositor, code);
      }
    }
  }

  #register({ body }: SwapRequest): unknown {
    const { zano_address: zanoAddress } = body as { readonly zano_address: string };
    // Checked before anything is stored, so each depositor has an address that payouts can go to.
    if (!readPracticeAddress(zanoAddress)) {
      return new SwapRefusal('This is no address on Zano');
    }
    // A known address keeps its id, its deposit addresses and its swaps; new ones are made for a
    // first registration.
    const depositor = this.#depositors.get(zanoAddress) ?? {
      id: randomUUID(),
      zanoAddress,
      addresses: Object.fromEntries(
        DirectDepositAsset.values.map(({ code }) => [code, unheldAddress(assetOf(code).network)]),
      ),
      swaps: new Map(),
    };
    this.#depositors.set(zanoAddress, depositor);
    return this.#describe(depositor);
  }

  #withDepositor({ path }: SwapRequest, answer: (depositor: Depositor) => unknown): unknown {
    const depositor = [...this.#depositors.values()].find(({ id }) => path.includes(id));
    return depositor ? answer(depositor) : new SwapRefusal('There is no such user', 404);
  }

  #describe({ addresses, id, swaps }: Depositor) {
    return {
      user_id: id,
      addresses,
      fee,
      min_swap_usd: leastDollars,
      swaps: [...swaps].map(([txId, { order, since }]) => {
        const { deposit, payout, step, terms } = order;
        // Other steps are told by their own names. Transaction and amount are added for success
        // alone, so a payout made as a refund does not look like a settlement.
        const isPaid = step === 'success';
        return {
          id: txId,
          status: isPaid ? 'completed' : step,
          from_asset: terms.from.asset.ticker,
          from_amount: atomicToDecimal(deposit?.amount ?? 0n, terms.from.asset.decimals),
          ...(isPaid && {
            settlement_tx_hash: payout?.txId,
            to_amount: atomicToDecimal(payout?.amount ?? 0n, terms.to.asset.decimals),
          }),
          created_at: since,
        };
      }),
    };
  }

  async #lookAt(depositor: Depositor, code: string): Promise<void> {
    const { chains, orders, prices } = this.#parts;
    const from = swapSideOf(assetOf(code), chains);
    const to = swapSideOf(dollars, chains);
    const depositAddress = depositor.addresses[code] ?? '';
    // A function and not a result, because each order asks the chain again later.
    const received = () => receivedAt(from, depositAddress);
    // When the chain gives no answer, this round finds nothing, and the next look tries again.
    for (const { amount, txId } of (await unlessAway(received)) ?? []) {
      // The chain lists old payments each time. Without this check every look would pay them out
      // once more.
      if (depositor.swaps.has(txId)) {
        continue;
      }
      const order = orders.add({
        id: randomUUID(),
        from,
        to,
        depositAddress,
        amount,
        amountTo: null,
        // A deposit worth 4.99 dollars is due nothing; one of 100 dollars is due about 97.25
        // tdUSD.
        dueFor: (deposited) =>
          prices.toDollars(deposited, from.asset) < leastDollars
            ? 0n
            : prices.output(deposited, { from: from.asset, to: dollars, feeBps }),
        payoutAddress: depositor.zanoAddress,
        expiresAt: Number.POSITIVE_INFINITY,
        // Read anew at each call, so the order sees the payment as the chain has it now, or null
        // if it is gone.
        findDeposit: async () => (await received()).find((payment) => payment.txId === txId) ?? null,
      });
      // No await lies between the check above and this line, so two looks that overlap cannot both
      // take the same payment.
      depositor.swaps.set(txId, { order, since: Date.now() });
    }
  }
}

/**
 * Looked up when the module loads, so a missing tdUSD shows at the start and not at the first
 * deposit.
 */
const dollars = known('TDUSD:ZANO');

/**
 * USDT_ETH becomes USDT:ETH. A code without a network names its own: BTC becomes BTC:BTC.
 */
function assetOf(code: string): SwapAsset {
  const [ticker, network = ticker] = code.split('_');
  return known(`${ticker}:${network}`);
}

function known(key: string): SwapAsset {
  const asset = CuratedSwapAssets.byKey(key);
  if (!asset) {
    throw new RangeError(key);
  }
  return asset;
}
