import type { Asset } from '#/core/assets/asset';
import type { ReceiveAddressKind } from '#/core/wallet/receive_address_kind';

export interface ReceiveActions {
  readonly retry: () => void;
  readonly selectAsset: (asset: Asset) => void;
  readonly selectKind: (kind: ReceiveAddressKind) => void;
  /** Answers whether the text has reached the clipboard. */
  readonly copy: (view: Element, text: string, confirmation: string) => Promise<boolean>;
  readonly share: (view: Element, text: string) => void;
}
