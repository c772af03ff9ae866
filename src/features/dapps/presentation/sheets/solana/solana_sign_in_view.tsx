/*
 * Shows what a Solana sign-in request asks for, as the sheet on which a person approves or rejects
 * it. The request supplies the requester and the fields of the message; the remaining props go on
 * to `DappApprovalView` as they are, which draws the frame and the buttons.
 */
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import { DappMessages } from '#/l10n/dapp_messages';
import { SolanaDappMessages } from '#/l10n/solana_dapp_messages';
import type { SolanaSignInApproval } from '../../../solana/solana_requests';
import { solanaSignInMessage } from '../../../solana/solana_sign_in';
import { DappApprovalView } from '../dapp_approval_view';
import { DappNote } from '../dapp_note';
import type { RequestViewProps } from '../request_view_props';
import { StrangerText } from '../stranger_text';

export function SolanaSignInView({ request, ...view }: RequestViewProps<SolanaSignInApproval>) {
  // `signIn` becomes text through `solanaSignInMessage` and is shown as a stranger's words.
  // `connects` only adds a note below it.
  const { connects, requester, signIn } = request;
  return (
    <DappApprovalView
      {...view}
      title={AccountDappMessages.signInTitle}
      requester={requester}
      bodyFor={SolanaDappMessages.xBrowserSolanaSignInBody}
      network={SolanaDappMessages.network}
      approveLabel={AccountDappMessages.signInTitle}
      denyLabel={DappMessages.reject}
      denyName="reject"
      keyPrefix="solana_sign_in"
    >
      <StrangerText
        label={DappMessages.message}
        text={solanaSignInMessage(signIn)}
        isCode
        viewKey="solana_sign_in_message"
      />
      {connects && <DappNote text={SolanaDappMessages.signingInConnects} viewKey="solana_sign_in_connects" />}
    </DappApprovalView>
  );
}
