/*
 * Keeps links that ask for a connection in a queue and answers them singly. A new link, or a
 * change of session, pending switch or path, schedules an attempt for the next frame; the attempt
 * checks whether the app can prompt now, and else leaves the queue as it is. After each answer the
 * next attempt is scheduled.
 */
import type { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { AppLogger } from '#/core/utils/logger';
import { readWcLink, WcLinkPair, WcLinkUnusable } from '#/core/wallet_connect/wc_link';
import { WalletConnectMessages } from '#/l10n/wallet_connect_messages';
import type { Cancel } from '#/toolkit/cancel';
import type { Router } from '#/toolkit/navigation/router';
import type { Stream } from '#/toolkit/stream';
import { type ConnectParts, connectDapp } from './connect_dapp';

interface HostParts extends ConnectParts {
  readonly router: Router;
  readonly session: WalletSessionManager;
  /** With which the device has opened the app. */
  readonly links: Stream<string>;
}

/** Answers links of web apps one after the other, as soon as an open wallet is on the screen. */
export class DappPromptHost {
  readonly #parts: HostParts;
  readonly #stopListening: readonly Cancel[];
  #queue: readonly (WcLinkPair | WcLinkUnusable)[] = [];
  #isAnswering = false;
  #frame = 0;

  constructor(parts: HostParts) {
    const { links, router, session } = parts;
    this.#parts = parts;
    // Whatever `#canPrompt` depends on should be heard here, or a waiting link would stay until
    // something else changes.
    this.#stopListening = [
      links.listen((link) => this.#receive(link)),
      session.addListener(() => this.#schedule()),
      session.pendingSwitch.addListener(() => this.#schedule()),
      router.location.addListener(() => this.#schedule()),
    ];
  }

  /**
   * The emptied queue also matters to an answer that is still running: when it ends, it finds
   * nothing to schedule.
   */
  stop(): void {
    this.#queue = [];
    cancelAnimationFrame(this.#frame);
    for (const stop of this.#stopListening) {
      stop();
    }
  }

  #receive(text: string): void {
    const link = readWcLink(text);
    if (link instanceof WcLinkPair || link instanceof WcLinkUnusable) {
      this.#queue = [...this.#queue, link];
      this.#schedule();
    }
  }

  /**
   * Several changes before a frame lead to one attempt, which sees the state after the last of
   * them.
   */
  #schedule(): void {
    cancelAnimationFrame(this.#frame);
    if (this.#queue.length > 0) {
      this.#frame = requestAnimationFrame(() => void this.#answerNext());
    }
  }

  async #answerNext(): Promise<void> {
    const [link, ...others] = this.#queue;
    if (!link || this.#isAnswering || !this.#canPrompt()) {
      return;
    }
    // Taken out before the wait, so links that arrive meanwhile join the rest and the same one
    // isn't answered twice.
    this.#queue = others;
    this.#isAnswering = true;
    try {
      await this.#answer(link);
    } catch (error) {
      // `connectDapp` throws whatever isn't a pairing failure. Caught here, it can't keep the flag
      // set and block the links behind it.
      AppLogger.e('WalletConnect: a link could not be answered', error);
    }
    this.#isAnswering = false;
    this.#schedule();
  }

  async #answer(link: WcLinkPair | WcLinkUnusable): Promise<void> {
    if (link instanceof WcLinkPair) {
      await connectDapp(this.#parts, link.uri, { byLink: true });
    } else {
      const { incompleteLink, outdatedLink } = WalletConnectMessages;
      this.#parts.snackBars.replace(link.problem === 'outdatedVersion' ? outdatedLink : incompleteLink);
    }
  }

  /**
   * Splash and unlock must match to the end of the path, while everything that begins with
   * `/onboarding` counts. A path that isn't known yet holds links back too.
   */
  #canPrompt(): boolean {
    const { router, session } = this.#parts;
    const path = router.location.value?.path;
    return (
      session.wallet !== null &&
      session.deletingWalletId === null &&
      session.pendingSwitch.value === null &&
      path !== undefined &&
      !/^\/(splash$|unlock$|onboarding)/.test(path)
    );
  }
}
