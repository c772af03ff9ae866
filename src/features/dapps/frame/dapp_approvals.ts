import type { Prompts } from '#/toolkit/prompts';
import { delay, startTimer } from '#/toolkit/timers';
import type { DappApprovalRequest } from './dapp_approval_request';
import type { WalletCaller } from './dapp_caller';

/** So long nothing lies where a sheet was that went by itself. */
const missedMs = 800;

/** The screen on which people answer what pages ask. */
export interface DappPrompter {
  /** Whether this tab is on the screen. Nobody else's page may ask there. */
  isShown(tabId: string): boolean;
}

/** Why a page gets no answer, in the words of its chain's web apps. */
export interface DappRefusals {
  /** Another question of the tab is open. */
  readonly pending: () => Error;
  /** The person has said no so often that nobody asks them now. */
  readonly resting: () => Error;
  /** There is no screen on which this tab may ask. */
  readonly unavailable: () => Error;
  /** The wallet that was asked isn't open any more, or the site was disconnected. */
  readonly changed: () => Error;
  readonly expired: () => Error;
}

interface Approval<Prompter, Request> {
  readonly caller: WalletCaller;
  readonly request: Request;
  /** True is a yes; all else is a no. */
  readonly show: (prompter: Prompter, request: Request) => Promise<boolean | null>;
  /** For how many milliseconds the page still waits. Left out: for as long as it takes. */
  readonly timeLeft?: () => number;
  /** What the page reads after a no. */
  readonly denied: () => Error;
}

/** Asks the person what only they may allow. */
export class DappApprovals<Prompter extends DappPrompter> {
  readonly #prompts: Prompts<Prompter>;
  readonly #refusals: DappRefusals;
  readonly #open = new Map<DappApprovalRequest, WalletCaller>();
  /** When a sheet last went without an answer. */
  #wentAt = Number.NEGATIVE_INFINITY;

  constructor(prompts: Prompts<Prompter>, refusals: DappRefusals) {
    this.#prompts = prompts;
    this.#refusals = refusals;
  }

  /** The screen on which this caller may ask right now. Throws when there is none. */
  prompterFor(
    { hasLeft, session, tab }: WalletCaller,
    denied: () => Error,
    request: Pick<DappApprovalRequest, 'isNotice'> = { isNotice: false },
  ): Prompter {
    const { prompter } = this.#prompts;
    if (tab.isAsking) {
      throw this.#refusals.pending();
    }
    if (!prompter?.isShown(tab.id)) {
      throw this.#refusals.unavailable();
    }
    if (hasLeft()) {
      throw denied();
    }
    if (tab.patienceFor(request).isOver) {
      throw this.#refusals.resting();
    }
    if (!session.isOpen) {
      throw this.#refusals.changed();
    }
    return prompter;
  }

  /** Resolves after a yes that still counts. Everything else throws. */
  async ask<Request extends DappApprovalRequest>({
    caller,
    request,
    show,
    timeLeft = () => Number.POSITIVE_INFINITY,
    denied,
  }: Approval<Prompter, Request>): Promise<void> {
    const { document, hasLeft, session, tab } = caller;
    await this.#untilMissed();
    const prompter = this.prompterFor(caller, denied, request);
    const limit = timeLeft();
    if (limit <= 0) {
      throw this.#refusals.expired();
    }
    let isExpired = false;
    const expire = () => {
      isExpired = !request.isClosed;
      request.markClosed();
    };
    const cancelTimer = Number.isFinite(limit) ? startTimer(limit, expire) : () => {};
    void document.ended.then(() => request.markClosed());
    this.#open.set(request, caller);
    try {
      const isApproved = await tab.ask(request, async () => {
        // Not for the sheet alone: it may take its time to go.
        const answer = (await Promise.race([show(prompter, request), request.closed])) ?? null;
        this.#wentAt = answer === null ? performance.now() : this.#wentAt;
        return answer === true && !request.isClosed;
      });
      if (isExpired) {
        throw this.#refusals.expired();
      }
      if (hasLeft()) {
        throw denied();
      }
      if (request.isClosed || !session.isOpen) {
        throw this.#refusals.changed();
      }
      if (!isApproved) {
        throw denied();
      }
    } finally {
      cancelTimer();
      request.markClosed();
      this.#open.delete(request);
    }
  }

  /**
   * A page can take its sheet away when it likes, and have another one lie there. Whoever was about to press the one they have
   * read has to see first that it has gone.
   */
  async #untilMissed(): Promise<void> {
    const left = this.#wentAt + missedMs - performance.now();
    if (left > 0) {
      await delay(left);
    }
  }

  /** Takes all sheets away, or those of one site. */
  closeAll(origin?: string): void {
    for (const [request, caller] of this.#open) {
      if (origin === undefined || caller.origin === origin) {
        request.markClosed();
      }
    }
  }
}
