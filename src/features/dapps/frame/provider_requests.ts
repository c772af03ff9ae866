import { DappApprovalRequest } from './dapp_approval_request';

/** A site wants to know the wallet's address, and to ask for signatures from now on. */
export class DappConnectRequest extends DappApprovalRequest {}
