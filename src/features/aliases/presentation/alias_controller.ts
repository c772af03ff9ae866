/*
 * Keeps what is known of the wallet's aliases and moves a claim from typing through confirming to
 * its end, all in one emitted state. Typed names are checked after a pause, and a counter drops
 * answers to earlier ones. A claim owns one payment from its start; whoever leaves it is told the
 * result, while the state is left to the next claim. So `startClaim` has to come before
 * `register`, which also needs the confirm step.
 */
import { normalizeAlias, validateAliasForRegistration } from '#/core/address/alias_format';
import type { AliasBannerStore } from '#/core/aliases/alias_banner_store';
import { AliasResolution, type AliasService } from '#/core/aliases/alias_service';
import { NetworkException } from '#/core/error/exceptions';
import { BroadcastUncertainFailure } from '#/core/error/transaction_errors';
import { orderedTransaction } from '#/core/payments/ordered_transaction';
import type { Payment } from '#/core/payments/payment';
import type { PaymentOutcome } from '#/core/payments/payment_outcome';
import { AppLogger } from '#/core/utils/logger';
import { AliasMessages } from '#/l10n/alias_messages';
import { Cubit } from '#/toolkit/bloc';
import type { Cancel } from '#/toolkit/cancel';
import { token } from '#/toolkit/locator';
import { startTimer } from '#/toolkit/timers';
import { AliasState } from './alias_state';
import { registrationErrorMessage } from './registration_error_message';

/** People type on for that long before the chain is asked. */
const pauseMs = 350;

/**
 * Shown both when a registration ends unclear and when a later claim finds it still so.
 */
const mayBePaid = new BroadcastUncertainFailure('').localizedMessage();

interface AliasControllerParts {
  readonly aliases: Pick<
    AliasService,
    | 'resolveAlias'
    | 'getAliasReward'
    | 'getMyAliases'
    | 'registerAlias'
    | 'rememberedAliases'
    | 'unclearAlias'
  >;
  readonly banners: Pick<AliasBannerStore, 'isDismissed' | 'dismiss'>;
  /** Of the open wallet. */
  readonly newPayment: () => Payment;
  /** That of the wallet that is open now; null without one. */
  readonly walletId: string | null;
}

/** What is known of a wallet's aliases before anybody has looked. */
export function rememberedAliasState({
  aliases,
  banners,
  walletId,
}: Pick<AliasControllerParts, 'banners' | 'walletId'> & {
  readonly aliases: Pick<AliasService, 'rememberedAliases'>;
}): AliasState {
  // Null and an empty list differ: null leaves `detected` false, while [] means that the wallet is
  // known to have none and the banner may show.
  const remembered = walletId === null ? null : aliases.rememberedAliases(walletId);
  return AliasState.initial.copyWith({
    aliases: remembered ?? [],
    detected: remembered !== null,
    bannerDismissed: walletId !== null && banners.isDismissed(walletId),
  });
}

/** Knows the aliases of the open wallet and leads through the claim of one. */
export class AliasController extends Cubit<AliasState> {
  readonly #parts: AliasControllerParts;
  /** Of the claim that somebody looks at. */
  #payment: Payment | null = null;
  /**
   * Grows with each dropped check. A check remembers the number it began with and is stale once
   * the two differ.
   */
  #latestCheck = 0;
  /**
   * Does nothing at first, so a check can be dropped before there was one.
   */
  #cancelCheck: Cancel = () => {};

  constructor(parts: AliasControllerParts) {
    super(rememberedAliasState(parts));
    this.#parts = parts;
    void this.#detect();
  }

  refreshMyAlias(): Promise<void> {
    return this.#detect();
  }

  /**
   * The state changes before the store is written, so the banner goes at once. Without a wallet
   * the dismissal lasts as long as this controller.
   */
  async dismissBanner(): Promise<void> {
    const { banners, walletId } = this.#parts;
    this.emit(this.state.copyWith({ bannerDismissed: true }));
    if (walletId !== null) {
      await banners.dismiss(walletId);
    }
  }

  /** Begins anew, or says that an earlier claim has yet to show on the chain. */
  startClaim(): void {
    // A check of the previous claim could otherwise write its verdict into the new one.
    this.#dropCheck();
    // The previous payment may still be under way. Leaving it sends its result to whoever left,
    // not into this claim.
    this.#payment?.leave();
    this.#payment = this.#parts.newPayment();
    const unclear = this.#parts.aliases.unclearAlias;
    this.emit(
      this.state.copyWith({
        flow: unclear === null ? 'claim' : 'unclear',
        input: unclear ?? '',
        message: unclear === null ? '' : mayBePaid,
        status: 'idle',
        cost: null,
      }),
    );
  }

  /**
   * Each branch clears the cost, so a price can't stay beside a name it wasn't asked for. The
   * empty name is looked at before the verdict, because it is no mistake yet.
   */
  inputChanged(text: string): void {
    this.#dropCheck();
    const input = normalizeAlias(text);
    const { valid, message } = validateAliasForRegistration(input);
    if (input === '') {
      this.emit(this.state.copyWith({ input, status: 'idle', message: '', cost: null }));
    } else if (!valid) {
      this.emit(this.state.copyWith({ input, status: 'invalid', message: message ?? '', cost: null }));
    } else {
      this.emit(this.state.copyWith({ input, status: 'checking', message: '', cost: null }));
      this.#cancelCheck = startTimer(pauseMs, () => void this.#check(input));
    }
  }

  continueToConfirm(): void {
    const { status, cost } = this.state;
    // A free name without a price must not be confirmed, as its owner would not see what it costs.
    if (status === 'available' && cost !== null) {
      this.emit(this.state.copyWith({ flow: 'confirm', message: '' }));
    }
  }

  back(): void {
    // Read before the next line replaces the message. At the confirm step a message is there just
    // after a refusal; without one the verdict and the price still hold and no new check is
    // needed.
    const { input, message } = this.state;
    this.emit(this.state.copyWith({ flow: 'claim', message: AliasMessages.isAvailable(`@${input}`) }));
    if (message !== '') {
      // The registration was refused, so the name may be taken by now.
      this.inputChanged(input);
    }
  }

  async register(): Promise<void> {
    const { flow, input: alias } = this.state;
    const payment = this.#payment;
    if (flow !== 'confirm' || !payment) {
      return;
    }
    // Emitted before anything is awaited, so a second press finds "pending" and returns.
    this.emit(this.state.copyWith({ flow: 'pending', message: '' }));
    const order = async () => (await this.#parts.aliases.registerAlias(alias)).txId;
    const built = await payment.build(async () => orderedTransaction(order));
    const outcome = built && (await payment.send());
    // Nothing was sent, or it was cut short: there is no result to tell or to show.
    if (!outcome || outcome.kind === 'cutShort') {
      return;
    }
    const end = this.#endOf(outcome, alias);
    // Success has an empty message, so the title that names the new alias is told in its place.
    payment.tellWhoLeft(end.message || AliasMessages.aliasDoneTitle(`@${alias}`));
    // After leaving, the state may already belong to another claim.
    if (payment.session.isActive) {
      this.emit(this.state.copyWith(end));
    }
  }

  /** Whoever leaves while the alias is paid for is told what became of it. */
  done(): void {
    this.#payment?.leave();
    // Without a payment `register` does nothing until the next claim starts.
    this.#payment = null;
    this.emit(this.state.copyWith({ flow: 'none' }));
  }

  /**
   * Stops a waiting check and makes a running one stale before the cubit itself closes.
   */
  override close(): void {
    this.#dropCheck();
    this.#payment?.leave();
    super.close();
  }

  #endOf(outcome: Exclude<PaymentOutcome, { kind: 'cutShort' }>, alias: string) {
    if (outcome.kind === 'sent') {
      // The new alias goes last, and one that is already listed isn't repeated: ["alice7",
      // "bobby1"] and "alice7" stay two.
      const aliases = [...new Set([...this.state.aliases, alias])];
      return { flow: 'done', message: '', aliases, txId: outcome.txId } as const;
    }
    AppLogger.w(`alias registration failed: ${outcome.error}`);
    return outcome.kind === 'unclear'
      ? // Nothing may invite to pay again, the home screen's banner included.
        ({ flow: 'unclear', message: mayBePaid, detected: false } as const)
      : ({ flow: 'confirm', message: registrationErrorMessage(outcome.error, alias) } as const);
  }

  /** Answers about earlier inputs don't count any more. */
  #dropCheck(): void {
    // This stops a check that still waits for its pause; the counter below takes care of one that
    // has already asked.
    this.#cancelCheck();
    this.#latestCheck += 1;
  }

  async #check(alias: string): Promise<void> {
    const check = this.#latestCheck;
    const isStale = () => check !== this.#latestCheck;
    const { aliases } = this.#parts;
    try {
      const resolution = await aliases.resolveAlias(alias);
      if (isStale()) {
        return;
      }
      // Thrown so that it ends like other failures. Passing it on could make an unanswered name
      // look free.
      if (resolution === AliasResolution.unreachable) {
        throw new NetworkException('nobody could say whether the alias is free');
      }
      if (resolution.found) {
        this.emit(this.state.copyWith({ status: 'taken', message: AliasMessages.isTaken(`@${alias}`) }));
        return;
      }
      const cost = await aliases.getAliasReward(alias);
      // Asked again, because the name may have changed while the price was fetched.
      if (!isStale()) {
        const message = AliasMessages.isAvailable(`@${alias}`);
        this.emit(this.state.copyWith({ status: 'available', message, cost }));
      }
    } catch (error) {
      if (!isStale()) {
        AppLogger.w(`alias availability/cost check failed: ${error}`);
        this.emit(this.state.copyWith({ status: 'invalid', message: AliasMessages.checkFailed }));
      }
    }
  }

  /** The chain may not list yet what was just registered, so an empty answer changes nothing. */
  async #detect(): Promise<void> {
    const { aliases } = this.#parts;
    try {
      const found = await aliases.getMyAliases();
      // The state is read after the answer has come, so an alias registered in the meantime
      // counts.
      const known = found.length > 0 ? found : this.state.aliases;
      // With no alias known but one unclear, it stays open whether the wallet has any, and the
      // banner must not offer one.
      const detected = known.length > 0 || aliases.unclearAlias === null;
      this.emit(this.state.copyWith({ aliases: known, detected }));
    } catch (error) {
      AppLogger.w(`alias detection failed: ${error}`);
      // The known aliases stay; just the certainty about them goes.
      this.emit(this.state.copyWith({ detected: false }));
    }
  }
}

export const aliasControllerToken = token<AliasController>('AliasController');
