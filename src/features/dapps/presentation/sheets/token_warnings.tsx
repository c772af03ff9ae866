import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import type { DappRequester } from '../../frame/dapp_approval_request';
import { isOddAllowance } from '../../tokens/is_odd_allowance';
import { amountMayBeNumber } from '../../tokens/may_name_collectible';
import type { TokenIntent } from '../../tokens/token_intent';
import { AllowanceWarning, shownAllowanceOf } from './allowance_rows';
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
      {isOddAllowance(intent, requester.holdings) && (
        <DappWarning kind="note" text={AccountDappMessages.unseen} viewKey={`${keyPrefix}_unseen`} />
      )}
      {intent.kind === 'tokenApprove' && (
        <AllowanceWarning
          allowance={shownAllowanceOf(intent)}
          requester={requester}
          viewKey={`${keyPrefix}_unlimited_warning`}
        />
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
