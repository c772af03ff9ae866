import type { Cancel } from '#/toolkit/cancel';
import type { CompanionAccessRequest, CompanionSpendRequest } from './companion_requests';

/** The screen on which people answer what pages ask. True is a yes; all else is a no. */
export interface CompanionPrompter {
  /** Whether this tab is on the screen. Nobody else's page may ask there. */
  isShown(tabId: string): boolean;
  askForAccess(request: CompanionAccessRequest): Promise<boolean | null>;
  askToSpend(request: CompanionSpendRequest): Promise<boolean | null>;
  /** What became of something that was allowed, when that isn't what people expect. */
  tell(title: string, message: string): void;
}

/** Leads what pages ask to the screen that shows it, while there is one. */
export class CompanionPrompts {
  #prompter: CompanionPrompter | null = null;

  get prompter(): CompanionPrompter | null {
    return this.#prompter;
  }

  /** Gives what takes this prompter back. A later one stays: two screens overlap for a moment. */
  install(prompter: CompanionPrompter): Cancel {
    this.#prompter = prompter;
    return () => {
      if (this.#prompter === prompter) {
        this.#prompter = null;
      }
    };
  }
}
