import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import type { DappRequester } from '../../frame/dapp_approval_request';
import { mayNameCollectible } from '../../tokens/may_name_collectible';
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
  const isApproval = intent.kind === 'tokenApprove';
  // A number that the rows name isn't the amount.
  const isClear = isApproval ? intent.unlimited : typeof intent.number === 'bigint';
  return (
    <>
      {isApproval && (
        <AllowanceWarning
          allowance={shownAllowanceOf(intent)}
          requester={requester}
          viewKey={`${keyPrefix}_unlimited_warning`}
        />
      )}
      {!isClear && mayNameCollectible(intent) && (
        <DappWarning
          kind="note"
          text={AccountDappMessages.mayBeCollectible}
          viewKey={`${keyPrefix}_collectible`}
        />
      )}
    </>
  );
}
