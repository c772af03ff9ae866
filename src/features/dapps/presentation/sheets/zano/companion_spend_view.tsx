/*
 * Builds the approval sheet for a Zano spending request, which can also be a message to sign or an
 * asset to add. The kind of spending picks the title, the body and the notes, and text that the
 * page attaches goes into `addition`.
 */
import { DappMessages } from '#/l10n/dapp_messages';
import type { CompanionSpending, CompanionSpendRequest } from '../../../zano/companion_requests';
import { DappApprovalView } from '../dapp_approval_view';
import { DappWarning } from '../dapp_warning';
import { ForeignMessageWarning } from '../foreign_sign_in_warning';
import type { RequestViewProps } from '../request_view_props';
import { AttachedText, SpendingNotes } from './spending_notes';
import { SpendingRows } from './spending_rows';

export function CompanionSpendView({ request, ...view }: RequestViewProps<CompanionSpendRequest>) {
  const { isRepeated, known, requester, spending } = request;
  // The check for a foreign message needs the requester's host and runs for messages only. Their
  // text is passed on as plain text, not as hex.
  return (
    <DappApprovalView
      {...view}
      title={DappMessages.titles[spending.kind]}
      requester={requester}
      bodyFor={bodyOf(spending)}
      addition={<AttachedText spending={spending} />}
      rows={<SpendingRows spending={spending} />}
      approveLabel={DappMessages.approve}
      denyLabel={DappMessages.reject}
      keyPrefix="companion_spend"
    >
      {isRepeated && (
        <DappWarning
          kind="note"
          text={DappMessages.approvedBefore}
          viewKey="companion_spend_approved_before"
        />
      )}
      {spending.kind === 'messageSign' && (
        <ForeignMessageWarning
          message={{ text: spending.message, isHex: false }}
          host={requester.host}
          viewKey="companion_spend_domain_mismatch"
        />
      )}
      <SpendingNotes spending={spending} known={known} />
    </DappApprovalView>
  );
}

/**
 * Returns the message function and not a finished text, because the host is filled in later by
 * whoever calls it.
 */
function bodyOf(spending: CompanionSpending): (host: string) => string {
  if (spending.kind !== 'messageSign') {
    return DappMessages.xBrowserSpendBody;
  }
  // Only messages have `isSignIn`, so the other kinds must have returned before this line.
  return spending.isSignIn ? DappMessages.xBrowserSpendSignInBody : DappMessages.xBrowserSpendSignBody;
}
