import type { DappApprovalRequest } from '../../domain/dapp_approval_request';
import type { DappApprovalViewProps } from './dapp_approval_view';

export interface RequestViewProps<Request extends DappApprovalRequest>
  extends Pick<DappApprovalViewProps, 'isCovered' | 'onAnswer'> {
  readonly request: Request;
}
