import { WalletException } from '../../error/exceptions';
import type { WalletDerivation } from '../lifecycle_wallet';

/** Which of a phrase's keys a wallet has. */
export type ZcashDerivation = {
  /** Of ZIP 32. */
  readonly accountIndex: number;
  /** Derived in a way that this version doesn't know. */
  readonly useQsk: boolean;
};

/** As backups carry it. */
export function zcashDerivationFrom(derivation: WalletDerivation | null | undefined): ZcashDerivation {
  if (!derivation || Object.keys(derivation).length === 0) {
    return { accountIndex: 0, useQsk: false };
  }
  const { accountIndex, useQsk = false } = derivation;
  const isIndex = typeof accountIndex === 'number' && Number.isInteger(accountIndex) && accountIndex >= 0;
  if (!isIndex || accountIndex >= 2 ** 31 || typeof useQsk !== 'boolean') {
    throw new WalletException('unrecognised Zcash derivation');
  }
  return { accountIndex, useQsk };
}

/** Such keys have other addresses than those that this wallet would show. */
export function refuseQsk({ useQsk }: ZcashDerivation): void {
  if (useQsk) {
    throw new WalletException(
      'This backup uses a Zcash key derivation (ZIP 2005) that this version cannot restore',
    );
  }
}

export const zcashDerivationLabel = ({ accountIndex, useQsk }: ZcashDerivation): string =>
  `zip32-account-${accountIndex}${useQsk ? '-qsk' : ''}`;
