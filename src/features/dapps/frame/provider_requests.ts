import type { Asset } from '#/core/assets/asset';
import { DappApprovalRequest, type DappRequester } from './dapp_approval_request';
import type { ReadableMessage } from './readable_message';

/** A site wants to know the wallet's address, and to ask for signatures from now on. */
export class DappConnectRequest extends DappApprovalRequest {}

/** A site wants a message signed. */
export class DappMessageRequest extends DappApprovalRequest {
  constructor(
    requester: DappRequester,
    readonly message: ReadableMessage,
  ) {
    super(requester);
  }
}

/** A site wants the wallet to show a token. */
export class DappTokenRequest extends DappApprovalRequest {
  constructor(
    requester: DappRequester,
    /** As its contract describes it, whatever the site says. */
    readonly token: Asset,
    readonly isNamedBySite = false,
    /** Those that the wallet shows already. */
    readonly known: readonly Asset[] = [],
  ) {
    super(requester);
  }
}
