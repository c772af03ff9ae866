import type { BackgroundJob, BackgroundJobs } from '#/platform/jobs/background_jobs';
import type { Bip39Phrase } from '../../bip39/bip32_private_key';
import { type KeyFileKind, phraseIn } from '../../keystore/wallet_keys';
import { deriveAccount } from './derive_account';

interface SingleKeyRules<Account> {
  readonly label: 'Ethereum' | 'TRON';
  readonly path: string;
  /** Gives the private key at that path. */
  readonly keyJob: BackgroundJob<Bip39Phrase, Uint8Array>;
  readonly accountOf: (key: Uint8Array) => Account;
  readonly addressOf: (account: Account) => string;
}

export interface SingleKeyFile<Account> extends KeyFileKind {
  readonly path: string;
  account(phrase: Bip39Phrase, jobs: BackgroundJobs): Promise<Account>;
}

/** The key file of an Ethereum or a Tron wallet. They have the same form, with nothing but the phrase. */
export function singleKeyFile<Account>({
  accountOf,
  addressOf,
  keyJob,
  label,
  path,
}: SingleKeyRules<Account>): SingleKeyFile<Account> {
  const account = ({ mnemonic, passphrase }: Bip39Phrase, jobs: BackgroundJobs) =>
    deriveAccount(label, async () => accountOf(await jobs.run(keyJob, { mnemonic, passphrase })));
  return {
    chain: 'evm',
    label,
    path,
    parse: (payload) => ({ ...phraseIn(payload), derivation: { path } }),
    account,
    firstAddress: async (keys, jobs) => addressOf(await account(keys, jobs)),
  };
}
