import { Prompts } from '#/toolkit/prompts';
import type { DappPrompter } from '../frame/dapp_approvals';
import type { CompanionAccessRequest, CompanionSpendRequest } from './companion_requests';

/** The screen on which people answer what pages ask. True is a yes; all else is a no. */
export interface CompanionPrompter extends DappPrompter {
  askForAccess(request: CompanionAccessRequest): Promise<boolean | null>;
  askToSpend(request: CompanionSpendRequest): Promise<boolean | null>;
  /** What became of something that was allowed, when that isn't what people expect. */
  tell(title: string, message: string): void;
}

/** Leads what pages ask to the screen that shows it, while there is one. */
export class CompanionPrompts extends Prompts<CompanionPrompter> {}
