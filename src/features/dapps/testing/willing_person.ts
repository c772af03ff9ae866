import { WalletSessionManager } from '#/core/session/wallet_session_manager';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import type { DappApprovalRequest } from '../frame/dapp_approval_request';

/** Whoever has the wallet open. They say yes to all unless the test says otherwise. */
export function newWillingPerson<Question = DappApprovalRequest>(
  walletId: string,
  wallet: WalletBase | null,
) {
  const session = new WalletSessionManager();
  if (wallet) {
    session.begin(walletId, wallet);
  }
  const person = {
    session,
    /** All that the person was asked or shown. */
    asked: [] as Question[],
    answer: async (_: Question): Promise<boolean | null> => true,
    /** What they were told afterwards. */
    told: [] as string[],
  };
  const ask = (question: Question) => {
    person.asked.push(question);
    return person.answer(question);
  };
  const prompter = {
    isShown: () => true,
    askToConnect: ask,
    tell: (title: string, message: string) => void person.told.push(title, message),
  };
  return { person, ask, prompter };
}
