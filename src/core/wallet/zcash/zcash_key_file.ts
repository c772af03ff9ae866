import { WalletException } from '../../error/exceptions';
import { type KeyFileKind, phraseIn, type WalletKeys } from '../../keystore/wallet_keys';
import type { JsonObject } from '../../utils/json_object';
import { deriveAccount } from '../accounts/derive_account';
import { zcashAccountJob } from './keys/zcash_account_job';
import { refuseQsk, type ZcashDerivation, zcashDerivationFrom } from './zcash_derivation';

export interface ZcashKeys extends WalletKeys {
  readonly derivation: ZcashDerivation;
  readonly restoreHeight: number;
  readonly address: string;
}

const network = 'mainnet';

export const zcashKeyFile: KeyFileKind<ZcashKeys> = {
  chain: 'zcash',
  label: 'Zcash',
  parse(payload) {
    const keys = {
      ...phraseIn(payload),
      derivation: {
        accountIndex: payload.integerOrNull('accountIndex') ?? 0,
        useQsk: payload.flagOrNull('useQsk') ?? false,
      },
      restoreHeight: payload.integer('birthdayHeight'),
      address: payload.textOrNull('ua0') ?? '',
    };
    const ownNetwork = payload.textOrNull('network') ?? network;
    if (ownNetwork !== network) {
      throw new WalletException(
        `This Zcash wallet was created for ${ownNetwork}; this build targets ${network}`,
      );
    }
    return keys;
  },
  async firstAddress({ derivation, mnemonic, passphrase }, jobs) {
    const chosen = zcashDerivationFrom(derivation);
    refuseQsk(chosen);
    const account = { mnemonic, passphrase, accountIndex: chosen.accountIndex };
    return (await deriveAccount('Zcash', () => jobs.run(zcashAccountJob, account))).unifiedAddress;
  },
};

export function zcashPayloadOf({
  address,
  derivation: { accountIndex, useQsk },
  mnemonic,
  passphrase,
  restoreHeight,
}: ZcashKeys): JsonObject {
  return {
    mnemonic,
    passphrase,
    accountIndex,
    useQsk,
    birthdayHeight: restoreHeight,
    network,
    ua0: address,
  };
}
