import type { ScreenSession } from '#/core/session/screen_session';
import type { PageDocument } from '#/platform/web_views/web_views';
import { startTimer } from '#/toolkit/timers';
import type { CompanionPrompter, CompanionPrompts } from './companion_prompts';
import { CompanionRefusal } from './companion_refusal';
import type { DappApprovalRequest } from './dapp_approval_request';
import type { DappTab } from './dapp_tab';

/** Who asks. */
export interface CompanionCaller {
  readonly tab: DappTab;
  readonly origin: string;
  readonly document: PageDocument;
  /** The wallet that was open when the page asked. */
  readonly session: ScreenSession;
  /** The page has gone. */
  readonly hasLeft: () => boolean;
}

interface Approval<Request> {
  readonly caller: CompanionCaller;
  readonly request: Request;
  readonly show: (prompter: CompanionPrompter, request: Request) => Promise<boolean | null>;
  /** In milliseconds, as the page gave it. */
  readonly timeout?: unknown;
  /** What the page reads after a no. */
  readonly denied: string;
}

/** Asks the person what only they may allow. */
export class CompanionApprovals {
  readonly #prompts: CompanionPrompts;
  readonly #open = new Set<DappApprovalRequest>();

  constructor(prompts: CompanionPrompts) {
    this.#prompts = prompts;
  }

  /** The screen on which this caller may ask right now. Throws a `CompanionRefusal` when there is none. */
  prompterFor({ hasLeft, session, tab }: CompanionCaller, denied: string): CompanionPrompter {
    const { prompter } = this.#prompts;
    if (tab.isAsking) {
      throw new CompanionRefusal('Request already pending');
    }
    if (!prompter?.isShown(tab.id)) {
      throw new CompanionRefusal('Wallet is not available');
    }
    if (tab.isResting || hasLeft()) {
      throw new CompanionRefusal(denied);
    }
    if (!session.isOpen) {
      throw new CompanionRefusal('Active wallet changed');
    }
    return prompter;
  }

  /** Resolves after a yes that still counts. Everything else is a `CompanionRefusal`. */
  async ask<Request extends DappApprovalRequest>({
    caller,
    request,
    show,
    timeout,
    denied,
  }: Approval<Request>): Promise<void> {
    const { document, hasLeft, session, tab } = caller;
    const prompter = this.prompterFor(caller, denied);
    let isExpired = false;
    const expire = () => {
      isExpired = !request.isClosed;
      request.markClosed();
    };
    const cancelTimer = isTimeout(timeout) ? startTimer(Math.trunc(timeout), expire) : () => {};
    void document.ended.then(() => request.markClosed());
    this.#open.add(request);
    try {
      const isApproved = await tab.ask(
        async () => {
          // Not for the sheet alone: it may take its time to go.
          const answer = await Promise.race([show(prompter, request), request.closed]);
          return answer === true && !request.isClosed;
        },
        (isApproved) => isApproved,
      );
      if (isExpired) {
        throw new CompanionRefusal('Timeout exceeded');
      }
      if (hasLeft()) {
        throw new CompanionRefusal(denied);
      }
      if (request.isClosed || !session.isOpen) {
        throw new CompanionRefusal('Active wallet changed');
      }
      if (!isApproved) {
        throw new CompanionRefusal(denied);
      }
    } finally {
      cancelTimer();
      request.markClosed();
      this.#open.delete(request);
    }
  }

  /** Takes all sheets away. */
  closeAll(): void {
    for (const request of this.#open) {
      request.markClosed();
    }
  }
}

function isTimeout(value: unknown): value is number {
  return typeof value === 'number' && value > 0;
}
