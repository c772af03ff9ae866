/*
 * Types the props of a request's view by the very request that it shows.
 */
import type { DappApprovalRequest } from '../../frame/dapp_approval_request';
import type { DappApprovalViewProps } from './dapp_approval_view';

export interface RequestViewProps<Request extends DappApprovalRequest>
  extends Pick<DappApprovalViewProps, 'isCovered' | 'onAnswer'> {
  readonly request: Request;
}
