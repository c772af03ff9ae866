import { Value } from '#/toolkit/value';
import type { WalletKeyMaterial } from '../wallet/wallet_key_material';

/** What a wallet gives away of itself. Any two are equal, so that no comparison touches a secret. */
export class WalletSecrets extends Value<{ material: WalletKeyMaterial }> {
  static override readonly secretFields = ['material'];

  static available(material: WalletKeyMaterial): WalletSecrets {
    return new WalletSecrets({ material });
  }

  get isAvailable(): boolean {
    return this.material.hasAny;
  }
}
