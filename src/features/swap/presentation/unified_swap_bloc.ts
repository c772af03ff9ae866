/*
 * Drives a swap as one state whose `status` moves from loading to the form and then along with an
 * order. Events are the way in: typing goes through `SwapInputs`, everything else to the objects
 * for quoting, reading, confirming and monitoring, and each handler works on a scope lent for its
 * own event. The helpers ask for follow-up work by adding events to the bloc, so a new amount
 * leads to new quotes in a separate handler. `UnifiedSwapStarted` has to come first: it reads the
 * wallet's address and brings back an order that the records still hold open. From then on, sync
 * news and a returning connection decide what is read again.
 */
import { settings } from '#/core/preferences/settings';
import type { AppPreferences } from '#/core/preferences/stored_keys';
import type { ScreenSession } from '#/core/session/screen_session';
import { SessionBloc } from '#/core/session/session_bloc';
import { swapAssetForKey } from '#/core/swaps/swap_asset_for_key';
import { SwapDirection } from '#/core/swaps/swap_direction';
import type { SwapHistoryEntry } from '#/core/swaps/swap_history_entry';
import { SyncedSyncStatus, type SyncStatus } from '#/core/wallet/sync_status';
import type { Connectivity } from '#/platform/connectivity/connectivity';
import type { Emitter } from '#/toolkit/bloc';
import { token } from '#/toolkit/locator';
import { ProviderOrder } from '../domain/orders/provider_order';
import { BridgeDepositStep, type BridgeDepositStepParts } from './flow/bridge_deposit_step';
import { NativeSwap, type NativeSwapParts } from './flow/native_swap';
import { OrderDeposit, type OrderDepositParts } from './flow/order_deposit';
import { SwapConfirmation, type SwapConfirmationParts } from './flow/swap_confirmation';
import { SwapInputs } from './flow/swap_inputs';
import {
  type SwapMonitorTimes,
  SwapOrderMonitor,
  type SwapOrderMonitorParts,
} from './flow/swap_order_monitor';
import { SwapQuoting, type SwapQuotingParts } from './flow/swap_quoting';
import { SwapReads, type SwapReadsParts } from './flow/swap_reads';
import { SwapRecords, type SwapRecordsParts } from './flow/swap_records';
import type { SwapScope } from './flow/swap_scope';
import {
  UnifiedSwapAmountChanged,
  UnifiedSwapAmountSideChanged,
  UnifiedSwapAssetSelected,
  UnifiedSwapBalancesRefreshed,
  UnifiedSwapBelowMarketAccepted,
  UnifiedSwapCancelled,
  UnifiedSwapCatalogueRequested,
  UnifiedSwapConfirmed,
  UnifiedSwapDenominationChanged,
  UnifiedSwapDepositAmountAccepted,
  UnifiedSwapDepositRetried,
  UnifiedSwapDestinationChanged,
  UnifiedSwapEditRequested,
  type UnifiedSwapEvent,
  UnifiedSwapFlipped,
  UnifiedSwapMaxRequested,
  UnifiedSwapMemoChanged,
  UnifiedSwapPricesRequested,
  UnifiedSwapProviderSelected,
  UnifiedSwapQuoteRequested,
  UnifiedSwapRateTypeChanged,
  UnifiedSwapRefundChanged,
  UnifiedSwapReset,
  UnifiedSwapReviewRequested,
  UnifiedSwapStarted,
  UnifiedSwapStatusRefreshed,
  UnifiedSwapSyncStatusChanged,
} from './unified_swap_event';
import { UnifiedSwapState } from './unified_swap_state';

/**
 * 15 seconds and 30 minutes in milliseconds: 120 steps fit into the limit. They count unless the
 * parts bring `times` of their own.
 */
const usualTimes: SwapMonitorTimes = { stepMs: 15_000, limitMs: 1_800_000 };

/**
 * What the constructor makes itself is left out by `Omit`: the callbacks `retry`, `onOld` and
 * `requestQuotes`, and the shared `records` and `quoting`. A caller can't hand in a second
 * instance that way.
 */
export interface UnifiedSwapParts
  extends Omit<SwapQuotingParts, 'retry' | 'onOld'>,
    Omit<SwapReadsParts, 'requestQuotes'>,
    SwapRecordsParts,
    Omit<NativeSwapParts, 'records' | 'quoting'>,
    Omit<OrderDepositParts, 'records'>,
    Omit<BridgeDepositStepParts, 'records'>,
    Pick<SwapOrderMonitorParts, 'getStatus'>,
    Pick<SwapConfirmationParts, 'createOrder'> {
  readonly session: ScreenSession;
  readonly preferences: AppPreferences;
  readonly connectivity: Pick<Connectivity, 'onChange'>;
  readonly clock: { now(): number; elapsed(): number };
  readonly times?: SwapMonitorTimes;
}

/**
 * A swap from or into the open wallet: form, review, the way out, and what becomes of it. It belongs to one session, as
 * `SendBloc` does: the page makes it inside of an `ActiveSessionScope` and tells it to begin with `UnifiedSwapStarted`.
 *
 * While `state.isUnderWay` nothing may lead away from the screen.
 */
export class UnifiedSwapBloc extends SessionBloc<UnifiedSwapEvent, UnifiedSwapState> {
  readonly #records: SwapRecords;
  readonly #reads: SwapReads;
  readonly #quoting: SwapQuoting;
  readonly #monitor: SwapOrderMonitor;
  readonly #confirmation: SwapConfirmation;

  constructor(parts: UnifiedSwapParts) {
    const { preferences, session, times = usualTimes } = parts;
    const { coin, currentSyncStatus: syncStatus } = session.wallet;
    const rateType = settings.swapRate.read(preferences);
    const amountDenomination = settings.swapUnit.read(preferences);
    // The first state already has the wallet's sync status, since `#followSync` compares every
    // later one with what stands in the state.
    super(UnifiedSwapState.initial(coin).copyWith({ syncStatus, rateType, amountDenomination }), session);

    // An event, not a direct call: whoever asks is usually inside of another handler, and the
    // quotes need a scope that belongs to their own event.
    const requestQuotes = () => this.add(new UnifiedSwapQuoteRequested({ afterRateSwitch: false }));
    // One instance for everybody below: what the confirmation records of a payment is what the
    // monitor, `#start` and `#cancel` have to find.
    const records = new SwapRecords(parts);
    this.#records = records;
    this.#reads = new SwapReads({ ...parts, requestQuotes });
    this.#quoting = new SwapQuoting({
      ...parts,
      retry: () => this.add(new UnifiedSwapQuoteRequested({ afterRateSwitch: true })),
      onOld: () => {
        // Quote requests don't pass through `#onInput`, so the status has to be looked at here.
        // Without it, quotes that grow old during the review would be asked for again and could
        // change under the user's eyes.
        if (this.state.status === 'form') {
          this.add(new UnifiedSwapQuoteRequested({ afterRateSwitch: false, isRenewal: true }));
        }
      },
    });
    // `times` stands after the spread on purpose: `parts.times` may be undefined, and the default
    // has to win over it. The confirmation below takes this same monitor, so it is made first.
    this.#monitor = new SwapOrderMonitor({ ...parts, records, times });
    this.#confirmation = new SwapConfirmation({
      ...parts,
      records,
      monitor: this.#monitor,
      quoting: this.#quoting,
      native: new NativeSwap({ ...parts, records, quoting: this.#quoting }),
      bridge: new BridgeDepositStep({ ...parts, records }),
      deposit: new OrderDeposit({ ...parts, records }),
    });
    // The inputs need no field: the handlers registered here hold on to them.
    this.#listenToInputs(
      new SwapInputs({
        preferences,
        wallet: session.wallet,
        keepRateType: () => this.#quoting.keepRateType(),
        requestQuotes,
        requestPrices: () => this.add(new UnifiedSwapPricesRequested()),
      }),
    );
    // Only after `#confirmation` is set: `#listenToSteps` reads that field at once, not when an
    // event comes.
    this.#listenToSteps();
    // A list with 'none' in it means that the connection is gone, and nothing is asked. Any other
    // list counts as a connection that is back.
    this.keep(parts.connectivity.onChange((kinds) => !kinds.includes('none') && this.#revive()));
    this.keep(
      session.wallet.syncStatus.listen((status) => this.add(new UnifiedSwapSyncStatusChanged({ status }))),
    );
  }

  /** All else that runs for the screen looks whether it is still there. */
  protected release(): void {
    this.#quoting.end();
  }

  #listenToInputs(inputs: SwapInputs): void {
    this.#onInput(UnifiedSwapAssetSelected, ({ asset, isFrom }, swap) =>
      inputs.selectAsset(swap, asset, isFrom),
    );
    this.#onInput(UnifiedSwapFlipped, (_, swap) => inputs.flip(swap));
    this.#onInput(UnifiedSwapAmountChanged, ({ text }, swap) => inputs.changeAmount(swap, text));
    this.#onInput(UnifiedSwapAmountSideChanged, ({ side }, swap) => inputs.changeSide(swap, side));
    this.#onInput(UnifiedSwapMaxRequested, (_, swap) => inputs.fillMaximum(swap));
    this.#onInput(UnifiedSwapRateTypeChanged, ({ rateType }, swap) => inputs.changeRateType(swap, rateType));
    this.#onInput(UnifiedSwapDenominationChanged, ({ denomination }, swap) =>
      inputs.denominate(swap, denomination),
    );
    // The quotes are there already, so choosing among them changes the id alone and asks nobody.
    // The memo below is likewise just stored.
    this.#onInput(UnifiedSwapProviderSelected, ({ providerId }, swap) =>
      swap.change({ selectedProviderId: providerId }),
    );
    this.#onInput(UnifiedSwapDestinationChanged, ({ address }, swap) =>
      inputs.changeDestination(swap, address),
    );
    this.#onInput(UnifiedSwapMemoChanged, ({ memo }, swap) => swap.change({ destinationMemo: memo }));
    this.#onInput(UnifiedSwapRefundChanged, ({ address }, swap) => inputs.changeRefund(swap, address));
  }

  /** What was reviewed stays as it stood there. */
  #onInput<E extends UnifiedSwapEvent>(
    eventClass: new (...fields: never[]) => E,
    handler: (event: E, swap: SwapScope) => Promise<void> | void,
  ): void {
    // The status is read when the handler runs, not when the event was added. What comes in
    // another status is dropped and not kept for later: an amount typed during 'review' is gone
    // after going back to the form.
    this.on(eventClass, (event, emit) =>
      this.state.status === 'form' ? handler(event, this.lend(emit)) : undefined,
    );
  }

  /**
   * No status is checked at this level, unlike in `#onInput`. What may run when is up to the
   * method that is called, as `#cancel` and `#beginAnew` do with `isUnderWay`.
   */
  #listenToSteps(): void {
    const confirmation = this.#confirmation;
    const swap = (emit: Emitter<UnifiedSwapState>) => this.lend(emit);
    this.on(UnifiedSwapStarted, (_, emit) => this.#start(swap(emit)));
    this.on(UnifiedSwapQuoteRequested, (event, emit) => this.#quoting.ask(swap(emit), event));
    this.on(UnifiedSwapCatalogueRequested, (_, emit) => this.#reads.readCatalogue(swap(emit)));
    this.on(UnifiedSwapPricesRequested, (_, emit) => this.#reads.readPrices(swap(emit)));
    this.on(UnifiedSwapBalancesRefreshed, (_, emit) => this.#reads.readBalances(swap(emit)));
    this.on(UnifiedSwapSyncStatusChanged, ({ status }, emit) => this.#followSync(swap(emit), status));
    this.on(UnifiedSwapReviewRequested, (_, emit) => confirmation.review(swap(emit)));
    this.on(UnifiedSwapEditRequested, (_, emit) => this.#leaveReview(confirmation.edit(swap(emit))));
    this.on(UnifiedSwapConfirmed, (_, emit) => this.#leaveReview(confirmation.confirm(swap(emit))));
    this.on(UnifiedSwapDepositRetried, (_, emit) => confirmation.retry(swap(emit)));
    this.on(UnifiedSwapDepositAmountAccepted, ({ amount }, emit) =>
      confirmation.acceptAmount(swap(emit), amount),
    );
    this.on(UnifiedSwapBelowMarketAccepted, ({ amount }, emit) =>
      confirmation.acceptBelowMarket(swap(emit), amount),
    );
    this.on(UnifiedSwapStatusRefreshed, (_, emit) => this.#monitor.refresh(swap(emit)));
    this.on(UnifiedSwapReset, (_, emit) => this.#beginAnew(swap(emit)));
    this.on(UnifiedSwapCancelled, (_, emit) => this.#cancel(swap(emit)));
  }

  /** News that came during the review changed nothing there, and aren't told again. */
  async #leaveReview(step: Promise<void>): Promise<void> {
    // The step has to end first, as the status that it leaves behind decides: 'form' gets its
    // balances read, while a swap that went on to 'monitoring', say, asks for nothing here.
    await step;
    if (this.state.status === 'form') {
      this.add(new UnifiedSwapBalancesRefreshed());
    }
  }

  async #start(swap: SwapScope): Promise<void> {
    // The old failure goes at once, so a second try doesn't show it while the address is read.
    swap.change({ status: 'loading', failure: null });
    const address = await this.#reads.payoutAddress();
    // Without an address nothing else begins: no order is resumed, and neither balances nor prices
    // are asked for. `#followSync` or the user starts it again.
    if (!address.ok) {
      swap.change({ status: 'loadFailure', failure: address.failure });
      return;
    }
    const { open } = this.#records;
    // Falsy if no order is open or its assets are unknown. Spreading that below adds nothing, and
    // the plain form remains.
    const resumed = open && resume(open, swap.state, this.#records);
    // The order matters: `resumed` comes last, so its 'monitoring' or 'depositFailed' replaces
    // 'form'.
    swap.change({ status: 'form', walletAddress: address.value, ...resumed });
    // Not awaited: the form is usable, and the order is looked at, without waiting for the
    // providers.
    void this.#reads.warmProviders();
    // Asked for a resumed order too. `#beginAnew` carries balances and prices over, so the form
    // after it has something to show.
    this.#readAnew();
    this.#completeCatalogue();
    // An order that nobody has paid is looked at once, as there is nothing to wait for until the
    // user pays. The others are followed.
    if (resumed?.status === 'depositFailed') {
      await this.#monitor.look(swap); // It can be over by now.
    } else if (resumed) {
      await this.#monitor.follow(swap, resumed.order);
    }
  }

  /** The connection is back: the form asks for what it has missed. */
  #revive(): void {
    if (this.state.status === 'form') {
      this.add(new UnifiedSwapQuoteRequested({ afterRateSwitch: false }));
      this.add(new UnifiedSwapPricesRequested());
      this.#completeCatalogue();
    }
  }

  #completeCatalogue(): void {
    // Empty counts as not read yet, so a read that brought nothing is repeated when the connection
    // returns. A filled catalogue is left alone.
    if (this.state.catalogue.length === 0) {
      this.add(new UnifiedSwapCatalogueRequested());
    }
  }

  #readAnew(): void {
    this.add(new UnifiedSwapBalancesRefreshed());
    this.add(new UnifiedSwapPricesRequested());
  }

  async #followSync(swap: SwapScope, syncStatus: SyncStatus): Promise<void> {
    // Taken before the change, which overwrites the old sync status.
    const { order, status, syncStatus: before } = swap.state;
    swap.change({ syncStatus });
    const isSynced = syncStatus instanceof SyncedSyncStatus;
    // The end of a sync is news even if no coins came. From connecting to synced: true. From
    // synced to synced: true only with `hasNews`. Otherwise each sync would read the balances
    // again.
    const hasNews = isSynced && (syncStatus.hasNews || !(before instanceof SyncedSyncStatus));
    if (hasNews && status === 'form') {
      this.add(new UnifiedSwapBalancesRefreshed());
    }
    if (isSynced && status === 'loadFailure') {
      this.add(new UnifiedSwapStarted()); // A wallet that was restored without a node has its address now.
    }
    if (status !== 'depositFailed' || !order) {
      return;
    }
    // Asked at any sync status, not just a synced one. While the wallet says 'unsent' the failure
    // stays; 'leaving' or 'sent' turns it into 'monitoring'.
    const deposit = this.#records.depositFor(order);
    if (deposit.kind !== 'unsent') {
      // A node has refused it, and the network has it all the same.
      swap.change({ status: 'monitoring', failure: null, deposit });
      await this.#monitor.follow(swap, order);
    }
  }

  async #cancel(swap: SwapScope): Promise<void> {
    const { isUnderWay, order } = swap.state;
    if (isUnderWay) {
      return;
    }
    // `order` was taken from the state above, because this call replaces that state. The user gets
    // the form first, and the history is written afterwards.
    this.#beginAnew(swap);
    if (order) {
      await this.#records.end(order, 'cancelled');
    }
  }

  #beginAnew(swap: SwapScope): void {
    // What is known of the wallet and the market and how the user likes to type outlasts a swap.
    // Assets, amounts, recipients, quotes and the order fall back to their first values.
    const { amountDenomination, catalogue, coin, isUnderWay, rateType, syncStatus, usdPrices } = swap.state;
    const { totalBalances, unlockedBalances, walletAddress } = swap.state;
    // Repeated from `#cancel`, since `UnifiedSwapReset` comes here directly.
    if (isUnderWay) {
      return;
    }
    this.#confirmation.forget();
    // `initial` is spread first, so that the values kept below win over it. The address is among
    // them, so the form opens without loading.
    swap.change({
      ...UnifiedSwapState.initial(coin),
      status: 'form',
      amountDenomination,
      catalogue,
      rateType,
      syncStatus,
      totalBalances,
      unlockedBalances,
      usdPrices,
      walletAddress,
    });
    // The kept balances and prices are shown until these reads answer.
    this.#readAnew();
  }
}

/** Null: the app doesn't know its assets any more. */
function resume(entry: SwapHistoryEntry, { coin }: UnifiedSwapState, records: SwapRecords) {
  const from = swapAssetForKey(entry.fromKey);
  const to = swapAssetForKey(entry.toKey);
  if (!from || !to) {
    return null;
  }
  const { orderId: id, providerId: provider, status } = entry;
  // Built from the history alone, so its status is the one last written down. The provider's
  // answer comes later.
  const order = new ProviderOrder({
    provider,
    id,
    status,
    depositAddress: entry.depositAddress,
    depositExtraId: entry.depositExtraId,
    amount: entry.amountFrom,
    amountTo: entry.amountTo,
  });
  const deposit = records.depositFor(order);
  // 'offboard' means that this wallet pays the deposit. In any other direction somebody pays from
  // outside, and the wallet can't tell whether that has happened.
  const isPaidHere = SwapDirection.directionFor(from, coin) === 'offboard';
  // All three have to hold before a retry is offered. 'waiting' and 'unsent' from this wallet
  // gives 'depositFailed'; 'sending', or a payment that is 'leaving', gives 'monitoring', as
  // paying again could pay twice.
  const isUnpaid = isPaidHere && status === 'waiting' && deposit.kind === 'unsent';
  const { isMadeHere } = entry;
  // `failure` isn't among these fields, so a resumed 'depositFailed' has none: `#start` has
  // cleared it, and why the payment failed back then isn't known here.
  return {
    status: isUnpaid ? 'depositFailed' : 'monitoring',
    isResumed: true,
    isOrderStale: true,
    from,
    to,
    // Who pays from outside reads only what the provider itself says of an order that this device hasn't made.
    order: isPaidHere || isMadeHere ? order : order.copyWith({ depositAddress: '', depositExtraId: '' }),
    isMadeHere,
    deposit,
    refundAddress: entry.refundAddress,
  } as const;
}

/** For the wallet with this id, which is the open one. */
export const unifiedSwapBlocToken = token<UnifiedSwapBloc, string>('UnifiedSwapBloc');
