import { type ComponentType, useEffect } from 'react';
import type { Router } from '#/toolkit/navigation/router';
import { useIsTopRoute, useRoute } from '#/toolkit/navigation/use_route';
import { showSheet } from '#/toolkit/overlays/show_sheet';
import type { DappApprovalRequest } from '../../frame/dapp_approval_request';
import type { ShownTabs } from '../../frame/dapp_chain';
import type { RequestViewProps } from './request_view_props';

interface DappSheetProps<Request extends DappApprovalRequest> {
  readonly tabs: ShownTabs;
  readonly request: Request;
  readonly View: ComponentType<RequestViewProps<Request>>;
}

/**
 * Asks the person. True is a yes; who closes the sheet has said no. It goes with its request and with its
 * tab, wherever it lies: nobody may take it for the question of another site.
 *
 * @param label What a screen reader announces.
 */
export function showDappSheet<Request extends DappApprovalRequest>(
  router: Router,
  label: string,
  props: DappSheetProps<Request>,
): Promise<boolean | null> {
  return showSheet<boolean>(router, () => <DappSheet {...props} />, {
    label,
    dismissible: false,
    dragHandle: true,
    maxHeight: 0.85,
    opensByItself: true,
  });
}

function DappSheet<Request extends DappApprovalRequest>({ request, tabs, View }: DappSheetProps<Request>) {
  const route = useRoute<boolean>();
  const isTop = useIsTopRoute();
  useEffect(() => {
    void request.closed.then(() => route.close());
  }, [request, route]);
  useEffect(
    () => tabs.addListener(() => tabs.isShown(request.requester.tabId) || route.close()),
    [request, route, tabs],
  );
  return <View request={request} isCovered={!isTop} onAnswer={(isApproved) => route.close(isApproved)} />;
}
