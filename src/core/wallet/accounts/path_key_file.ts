import type { BackgroundJob } from '#/platform/jobs/background_jobs';
import type { Bip39Phrase } from '../../bip39/bip32_private_key';
import type { KeystoreChain } from '../../keystore/keystore_v2';
import { type KeyFileKind, phraseIn, type WalletKeys } from '../../keystore/wallet_keys';
import type { JsonObject } from '../../utils/json_object';
import type { WalletDerivation } from '../lifecycle_wallet';
import { deriveAccount } from './derive_account';

/** A phrase with the path that its wallet has chosen among those of the chain. */
export interface PathPhrase<Path extends string> extends Bip39Phrase {
  readonly path: Path;
  /** It was restored while no node told where its money lies. Nobody gets an address of it before one does. */
  readonly isPresumed?: boolean;
}

interface PathKeyFileRules<Path extends string> {
  readonly chain: KeystoreChain;
  readonly label: string;
  /** The path's place in the file. */
  readonly entry: string;
  readonly paths: {
    /** Of the name in the file. */
    parse(name: string | null): Path;
    derivation(path: Path): WalletDerivation;
    fromDerivation(derivation: WalletDerivation): Path | null;
  };
  readonly firstAddressJob: BackgroundJob<PathPhrase<Path>, string>;
}

export interface PathKeyFile<Path extends string> extends KeyFileKind<WalletKeys & PathPhrase<Path>> {
  payloadOf(phrase: PathPhrase<Path>): JsonObject;
}

/** The key file of a chain whose wallets differ in their path. */
export function pathKeyFile<Path extends string>({
  chain,
  entry,
  firstAddressJob,
  label,
  paths,
}: PathKeyFileRules<Path>): PathKeyFile<Path> {
  return {
    chain,
    label,
    parse(payload) {
      const path = paths.parse(payload.textOrNull(entry));
      const isPresumed = payload.flagOrNull('isPresumed') ?? false;
      return { ...phraseIn(payload), path, isPresumed, derivation: paths.derivation(path) };
    },
    payloadOf: ({ isPresumed, mnemonic, passphrase, path }) => ({
      mnemonic,
      passphrase,
      [entry]: path,
      ...(isPresumed && { isPresumed }),
    }),
    async firstAddress({ derivation, mnemonic, passphrase }, jobs) {
      const path = paths.fromDerivation(derivation);
      if (path === null) {
        throw new RangeError(`${label} keys without a path`);
      }
      return deriveAccount(label, () => jobs.run(firstAddressJob, { mnemonic, passphrase, path }));
    },
  };
}
