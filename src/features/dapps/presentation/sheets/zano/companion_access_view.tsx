/*
 * Asks whether a page may connect, and lists the permissions that it wants. Each name is looked up
 * in `DappMessages.permissions`, so a new permission needs its text there. The answer goes out
 * through the props that are spread into `DappApprovalView`.
 */
import { DappMessages } from '#/l10n/dapp_messages';
import type { CompanionAccessRequest } from '../../../zano/companion_requests';
import { AbilityList } from '../ability_list';
import { DappApprovalView } from '../dapp_approval_view';
import type { RequestViewProps } from '../request_view_props';

export function CompanionAccessView({ request, ...view }: RequestViewProps<CompanionAccessRequest>) {
  return (
    <DappApprovalView
      {...view}
      title={DappMessages.connectTitle}
      requester={request.requester}
      bodyFor={DappMessages.xBrowserConnectBody}
      approveLabel={DappMessages.connect}
      denyLabel={DappMessages.deny}
      keyPrefix="companion_access"
    >
      <AbilityList abilities={request.permissions.map((name) => DappMessages.permissions[name])} />
    </DappApprovalView>
  );
}
