/*
 * Shows a site's request to connect, for whichever chain the given ProviderSheets describe. Those
 * supply the body text, the network and the start of the keys, while title, labels and abilities
 * are the same for each chain. With the prefix "eth" the buttons become "eth_connect_approve" and
 * "eth_connect_deny".
 */
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import { DappMessages } from '#/l10n/dapp_messages';
import type { DappConnectRequest } from '../../frame/provider_requests';
import { AbilityList } from './ability_list';
import { DappApprovalView } from './dapp_approval_view';
import type { ProviderSheets } from './provider_sheets';
import type { RequestViewProps } from './request_view_props';

interface DappConnectViewProps extends RequestViewProps<DappConnectRequest> {
  readonly sheets: ProviderSheets;
}

/**
 * As sheets is taken out here, it isn't passed on with the remaining props.
 */
export function DappConnectView({ request, sheets, ...view }: DappConnectViewProps) {
  return (
    <DappApprovalView
      {...view}
      title={DappMessages.connectTitle}
      requester={request.requester}
      bodyFor={sheets.connectBody}
      network={sheets.network}
      approveLabel={DappMessages.connect}
      denyLabel={DappMessages.deny}
      keyPrefix={`${sheets.keyPrefix}_connect`}
    >
      <AbilityList abilities={AccountDappMessages.abilities} />
    </DappApprovalView>
  );
}
