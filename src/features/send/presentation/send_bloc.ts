import type { AliasService } from '#/core/aliases/alias_service';
import { initialAssetsFor } from '#/core/assets/receivable_assets';
import { zcashMemoFormatter } from '#/core/payment_links/zcash_memo_formatter';
import type { BuildTransfer } from '#/core/payments/build_transfer';
import type { Payment } from '#/core/payments/payment';
import type { SendRepository } from '#/core/payments/send_repository';
import type { SubmitTransfer } from '#/core/payments/submit_transfer';
import type { ScreenSession } from '#/core/session/screen_session';
import { SessionBloc } from '#/core/session/session_bloc';
import { SyncedSyncStatus, type SyncStatus } from '#/core/wallet/sync_status';
import type { GetTransactions } from '#/core/wallet_data/get_transactions';
import type { Emitter } from '#/toolkit/bloc';
import { token } from '#/toolkit/locator';
import { Value } from '#/toolkit/value';
import { AliasLookup } from '../domain/alias_lookup';
import type { PaymentRecords } from '../domain/payment_records';
import { StagedTransfer } from '../domain/staged_transfer';
import type { ValidateAddress } from '../domain/validate_address';
import { applyScannedRequest } from './apply_scanned_request';
import { ConfirmationPolls } from './confirmation_polls';
import {
  SendAliasRetried,
  SendAmountChanged,
  SendAssetSelected,
  SendConfirmed,
  SendDenominationChanged,
  SendDestinationChanged,
  SendEditRequested,
  type SendEvent,
  SendFeeSpeedChanged,
  SendIncludeTransparentChanged,
  SendMaxRequested,
  SendMemoChanged,
  SendNoteChanged,
  SendNoteShareChanged,
  SendPaymentRequestScanned,
  SendPrerequisiteAccepted,
  SendPrerequisiteDeclined,
  SendRequestNoticeShown,
  SendReset,
  SendReviewRequested,
  SendStarted,
  SendSyncStatusChanged,
} from './send_event';
import { SendFundsReads, type SendSources } from './send_funds_reads';
import { inKnownUnit, SendInputs } from './send_inputs';
import { SendReview } from './send_review';
import type { SendScope } from './send_scope';
import { SendState } from './send_state';
import { SendSubmission } from './send_submission';

class SendConfirmationsPolled extends Value {}

interface SendParts extends SendSources {
  readonly session: ScreenSession;
  readonly payment: Payment;
  readonly repository: SendRepository;
  readonly validateAddress: Pick<ValidateAddress, 'call'>;
  readonly buildTransfer: Pick<BuildTransfer, 'call'>;
  readonly submitTransfer: Pick<SubmitTransfer, 'call'>;
  readonly aliases: Pick<AliasService, 'resolveAlias'>;
  readonly getTransactions: Pick<GetTransactions, 'call'>;
  readonly records: PaymentRecords;
  readonly clock: { now(): number };
}

/**
 * A payment from the open wallet: form, review, the way out, and what became of it. It belongs to one session: the page
 * makes it inside of an `ActiveSessionScope` and tells it to begin.
 *
 *     const send = useBloc(
 *       () => sl.get(sendBlocToken, walletId),
 *       (send) => send.add(new SendStarted()),
 *     );
 *     const state = useBlocState(send, (state) => state);
 *     return <SendView state={state} add={(event) => send.add(event)} … />;
 *
 * So its three screens (`SendScreenProps`) get the state as a plain value and `add`. The views in them get single values
 * and callbacks, as other features draw them too. Only a sheet that follows the state while it is open is handed the
 * state holder itself. What happens once (that sheet, the sound of a payment) is for `useBlocListener`.
 */
export class SendBloc extends SessionBloc<SendEvent | SendConfirmationsPolled, SendState> {
  readonly #parts: SendParts;
  readonly #staged: StagedTransfer;
  readonly #aliases: AliasLookup;
  readonly #polls: ConfirmationPolls;
  readonly #reads: SendFundsReads;

  constructor(parts: SendParts) {
    super(beginning(parts), parts.session);
    const { clock, getTransactions, payment, repository, session } = parts;
    this.#parts = parts;
    this.#staged = new StagedTransfer(repository, payment);
    this.#aliases = new AliasLookup(parts.aliases);
    this.#reads = new SendFundsReads(parts);
    this.#polls = new ConfirmationPolls({
      clock,
      getTransactions,
      onDue: () => this.add(new SendConfirmationsPolled()),
    });
    this.#listenToInputs();
    this.#listenToSteps();
    this.keep(session.wallet.syncStatus.listen((status) => this.add(new SendSyncStatusChanged({ status }))));
  }

  protected release(): void {
    this.#staged.restart();
    this.#aliases.abandon();
    this.#polls.stop();
  }

  #listenToInputs(): void {
    const { preferences } = this.#parts;
    const inputs = new SendInputs({ aliases: this.#aliases, preferences, staged: this.#staged });

    this.#onInput(SendAssetSelected, ({ asset }, send) => inputs.selectAsset(send, asset));
    this.#onInput(SendAmountChanged, ({ amount }, send) => inputs.changeAmount(send, amount));
    this.#onInput(SendMaxRequested, (_, send) => inputs.fillMaximum(send));
    this.#onInput(SendDenominationChanged, ({ denomination }, send) => inputs.denominate(send, denomination));
    this.#onInput(SendFeeSpeedChanged, ({ speed }, send) => inputs.changeFeeSpeed(send, speed));
    this.#onInput(SendDestinationChanged, ({ destination }, send) =>
      inputs.changeDestination(send, destination),
    );
    this.#onInput(SendAliasRetried, (_, send) => inputs.retryAlias(send));
    this.#onInput(SendPaymentRequestScanned, ({ request }, send) =>
      applyScannedRequest(send, request, inputs),
    );
    // These three are attached when the transfer is sent.
    this.#onInput(SendNoteChanged, ({ note }, send) => send.change({ note }));
    this.#onInput(SendNoteShareChanged, ({ isShared }, send) => send.change({ shareNoteOnChain: isShared }));
    this.#onInput(SendMemoChanged, ({ memo }, send) =>
      send.change({ memo: zcashMemoFormatter.formatEditUpdate(send.state.memo, memo) }),
    );
  }

  /** What is on its way can't be changed any more, and what has arrived is over. */
  #onInput<E extends SendEvent>(
    eventClass: new (...fields: never[]) => E,
    handler: (event: E, send: SendScope) => Promise<void> | void,
  ): void {
    this.on(eventClass, (event, emit) => {
      const { status } = this.state;
      return status === 'submitting' || status === 'success' ? undefined : handler(event, this.lend(emit));
    });
  }

  #listenToSteps(): void {
    const staged = this.#staged;
    const review = new SendReview({ ...this.#parts, aliases: this.#aliases, staged });
    const submission = new SendSubmission({ ...this.#parts, staged });
    const send = (emit: Emitter<SendState>) => this.lend(emit);
    const follow = async (emit: Emitter<SendState>, step: (scope: SendScope) => Promise<boolean>) => {
      if (await step(send(emit))) {
        this.#polls.start(this.state.coin);
      } else if (this.state.status === 'form') {
        await this.#reads.refresh(send(emit)); // It may have left.
      }
    };

    this.on(SendStarted, (_, emit) => this.#reads.load(send(emit)));
    this.on(SendRequestNoticeShown, (_, emit) => send(emit).change({ requestNotice: null }));
    this.on(SendSyncStatusChanged, ({ status }, emit) => this.#followSync(status, send(emit)));
    this.on(SendReviewRequested, (_, emit) => review.prepare(send(emit)));
    this.on(SendEditRequested, async (_, emit) => {
      if (review.leave(send(emit))) {
        await this.#reads.refresh(send(emit)); // What has come in meanwhile isn't told again.
      }
    });
    this.on(SendIncludeTransparentChanged, ({ isIncluded }, emit) => review.replan(send(emit), isIncluded));
    this.on(SendPrerequisiteDeclined, (_, emit) => {
      if (!this.state.fulfillingPrerequisite) {
        send(emit).change({ prerequisitePrompt: false });
      }
    });
    this.on(SendPrerequisiteAccepted, (_, emit) => follow(emit, (it) => submission.fulfilPrerequisite(it)));
    this.on(SendConfirmed, (_, emit) => follow(emit, (it) => submission.confirm(it)));
    this.on(SendConfirmationsPolled, (_, emit) => this.#polls.look(send(emit)));
    this.on(SendReset, (_, emit) => this.#beginAnew(send(emit)));
  }

  /** Funds that a sync brings are shown at once, but never under a review. */
  async #followSync(syncStatus: SyncStatus, send: SendScope): Promise<void> {
    const { shouldGateOnSync, status, syncStatus: before } = send.state;
    const isSynced = syncStatus instanceof SyncedSyncStatus;
    send.change({ syncStatus, hasSyncedOnce: send.state.hasSyncedOnce || isSynced });
    if (!isSynced || (before instanceof SyncedSyncStatus && !syncStatus.hasNews)) {
      return;
    }
    if (status === 'loadFailure' || (status === 'form' && shouldGateOnSync)) {
      await this.#reads.load(send);
    } else if (status === 'form') {
      await this.#reads.refresh(send);
    }
  }

  async #beginAnew(send: SendScope): Promise<void> {
    const { amountDenomination, feeRates, hasSyncedOnce, status, usdPrices, usdPricesLoaded } = send.state;
    if (status !== 'success') {
      return;
    }
    this.#polls.stop();
    const kept = { amountDenomination, feeRates, hasSyncedOnce, usdPrices, usdPricesLoaded };
    const next = beginning(this.#parts).copyWith(kept);
    send.change({ ...next, ...inKnownUnit(next) });
    await this.#reads.load(send);
  }
}

/** In coins: dollars mean nothing before there is a price. */
function beginning({ session }: Pick<SendParts, 'session'>): SendState {
  const { coin, currentSyncStatus: syncStatus, hasSyncedThisSession: hasSyncedOnce } = session.wallet;
  const [asset] = initialAssetsFor(coin);
  return SendState.initial({ amountDenomination: 'crypto', asset, coin, hasSyncedOnce, syncStatus });
}

/** For the wallet with this id, which is the open one. */
export const sendBlocToken = token<SendBloc, string>('SendBloc');
