import type { Asset } from '#/core/assets/asset';
import type { CoinType } from '#/core/coins/coin_type';
import { Value } from '#/toolkit/value';
import { Decimal } from '../../domain/decimal';
import { RampAssets } from '../../domain/ramp_assets';
import type { RampBuyLimits, RampSellLimits } from '../../domain/ramp_config';
import { RampUnavailableFailure } from '../../domain/ramp_failures';
import type { RampOrderRecord } from '../../domain/ramp_order_record';
import type { RampAmountIssue, RampFields, RampUnavailable } from './ramp_fields';

/** How many digits after the point MoonPay takes in a sale, where it doesn't say so. */
const usualPlaces: ReadonlyMap<string, number> = new Map([
  ['btc', 5],
  ['eth', 6],
  ['bch', 3],
  ['trx', 1],
]);
const placesOfOthers = 2;

/** All that the screen shows for buying and selling, and the rules by which it goes on. */
export class RampState extends Value<RampFields> {
  static initial(coin: CoinType): RampState {
    return new RampState({
      coin,
      flow: 'buy',
      load: 'loading',
      loadFailure: null,
      config: null,
      balances: new Map(),
      walletAddress: '',
      selectedAssetId: null,
      amountText: '',
      opening: false,
      session: null,
      depositStage: 'none',
      depositOrderId: null,
      draft: null,
      depositFailure: null,
      orders: [],
      notice: null,
    });
  }

  // What is offered

  get networkMatches(): boolean {
    return this.config === null || RampAssets.networkMatches(this.coin, this.config.environment);
  }

  get offeredAssets(): readonly Asset[] {
    const { coin, config, flow, networkMatches } = this;
    if (!config || !networkMatches || !this.isFlowAllowed) {
      return [];
    }
    return RampAssets.assetsFor(coin).filter(({ id }) => {
      const code = RampAssets.codeFor(coin, id) ?? '';
      return (flow === 'buy' ? config.buyLimits(code) : config.sellLimits(code)) !== null;
    });
  }

  get isFlowAllowed(): boolean {
    return (this.flow === 'buy' ? this.config?.buyAllowed : this.config?.sellAllowed) ?? false;
  }

  get selected(): Asset | null {
    const offered = this.offeredAssets;
    return offered.find(({ id }) => id === this.selectedAssetId) ?? offered[0] ?? null;
  }

  /** MoonPay's, of the selected asset. */
  get code(): string | null {
    return this.selected && RampAssets.codeFor(this.coin, this.selected.id);
  }

  get buyLimits(): RampBuyLimits | null {
    return this.config?.buyLimits(this.code ?? '') ?? null;
  }

  get sellLimits(): RampSellLimits | null {
    return this.config?.sellLimits(this.code ?? '') ?? null;
  }

  get unavailable(): RampUnavailable | null {
    if (this.loadFailure instanceof RampUnavailableFailure) {
      return 'notConfigured';
    }
    if (!this.config) {
      return null;
    }
    if (!this.networkMatches) {
      return this.config.environment === 'sandbox' ? 'sandboxNeedsTestnet' : 'liveNeedsMainnet';
    }
    if (!this.isFlowAllowed) {
      return 'regionBlocked';
    }
    return this.offeredAssets.length === 0 ? 'noAssets' : null;
  }

  // The amount

  /** How many digits the amount can have after the point. */
  get amountDecimals(): number {
    const { code, flow, selected, sellLimits } = this;
    if (flow === 'buy' || !selected || code === null) {
      return 0;
    }
    return Math.min(selected.decimals, sellLimits?.precision ?? usualPlaces.get(code) ?? placesOfOthers);
  }

  /** Null: there is none, or it is nothing. */
  get amount(): Decimal | null {
    const amount = Decimal.read(this.amountText);
    return amount?.isPositive ? amount : null;
  }

  /** In the selected asset's atomic units. Null: it can't have such an amount. */
  get amountAtomic(): bigint | null {
    return this.selected && (this.amount?.toAtomic(this.selected.decimals) ?? null);
  }

  get minAmount(): Decimal | null {
    const least = this.flow === 'buy' ? this.buyLimits?.minFiat : this.sellLimits?.min;
    return least?.roundedUp(this.amountDecimals) ?? null;
  }

  get maxAmount(): Decimal | null {
    const most = this.flow === 'buy' ? this.buyLimits?.maxFiat : this.sellLimits?.max;
    return most?.roundedDown(this.amountDecimals) ?? null;
  }

  /** What the wallet could sell of the selected asset. */
  get balanceAtomic(): bigint {
    return this.balances.get(this.selected?.id ?? '')?.unlocked ?? 0n;
  }

  get amountIssue(): RampAmountIssue | null {
    const { amount, amountAtomic, balanceAtomic, maxAmount, minAmount } = this;
    if (!amount) {
      return 'empty';
    }
    if (minAmount && amount.isBelow(minAmount)) {
      return 'belowMin';
    }
    if (maxAmount?.isBelow(amount)) {
      return 'aboveMax';
    }
    const isCovered = amountAtomic !== null && amountAtomic <= balanceAtomic;
    return this.flow === 'sell' && !isCovered ? 'overBalance' : null;
  }

  get canContinue(): boolean {
    return (
      this.load === 'ready' &&
      this.unavailable === null &&
      this.selected !== null &&
      this.amountIssue === null &&
      !this.opening &&
      this.depositStage === 'none'
    );
  }

  // Orders

  /** What the user should look after: a sale that waits for its coins, else one with a new price. */
  get bannerOrder(): RampOrderRecord | null {
    const orders = this.orders.filter(({ dismissedState, state }) => dismissedState !== state);
    return (
      orders.find(({ awaitsDeposit }) => awaitsDeposit) ??
      orders.find(({ state }) => state === 'requoteRequired') ??
      null
    );
  }
}
