import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import type { DappRequester } from '../../frame/dapp_approval_request';
import { isOddCall } from '../../tokens/is_odd_call';
import { amountMayBeNumber } from '../../tokens/may_name_collectible';
import type { TokenIntent } from '../../tokens/token_intent';
import { AllowanceWarning, shownAllowanceOf } from './allowance_rows';
import { DappNote } from './dapp_note';
import { DappWarning } from './dapp_warning';

interface TokenWarningsProps {
  readonly intent: TokenIntent;
  readonly requester: DappRequester;
  readonly keyPrefix: string;
}

/** What may become of somebody's tokens, and can't be seen in the rows. */
export function TokenWarnings({ intent, requester, keyPrefix }: TokenWarningsProps) {
  return (
    <>
      {intent.isForPerson && <PersonalSpenderWarning viewKey={`${keyPrefix}_personal_spender`} />}
      {isOddCall(intent, requester.holdings) && (
        <DappWarning kind="note" text={AccountDappMessages.unseen} viewKey={`${keyPrefix}_unseen`} />
      )}
      {intent.kind === 'tokenApprove' && (
        <AllowanceWarning
          allowance={shownAllowanceOf(intent)}
          requester={requester}
          viewKey={`${keyPrefix}_unlimited_warning`}
        />
      )}
      {takesBack(intent) && (
        <DappNote text={AccountDappMessages.takesBack} viewKey={`${keyPrefix}_takes_back`} />
      )}
      {amountMayBeNumber(intent) && (
        <DappWarning
          kind="note"
          text={AccountDappMessages.mayBeCollectible}
          viewKey={`${keyPrefix}_collectible`}
        />
      )}
    </>
  );
}

/** Honest sites have contracts, which do only what everybody can read in them. */
export function PersonalSpenderWarning({ viewKey }: { viewKey: string }) {
  return <DappWarning kind="danger" text={AccountDappMessages.personalSpender} viewKey={viewKey} />;
}

/** To allow nothing of a collectible is to allow the one with the number zero. */
function takesBack(intent: TokenIntent): boolean {
  const { amount, isOdd, kind } = intent;
  return kind === 'tokenApprove' && amount === 0n && !isOdd && !amountMayBeNumber(intent);
}
