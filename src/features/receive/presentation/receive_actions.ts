import type { Asset } from '#/core/assets/asset';
import type { ReceiveAddressKind } from '#/core/wallet/receive_address_kind';

export interface ReceiveActions {
  readonly retry: () => void;
  readonly selectAsset: (asset: Asset) => void;
  readonly selectKind: (kind: ReceiveAddressKind) => void;
  /** Lets the user feel that the text has reached the clipboard. */
  readonly confirmCopy: () => void;
  readonly share: (view: Element, text: string) => void;
}
