import type { BackgroundJob } from '#/platform/jobs/background_jobs';
import type { PathKeyFile } from '../accounts/path_key_file';
import type { WalletDerivation } from '../lifecycle_wallet';
import type { AccountPhrase, ScriptRange } from './account_keys';
import type { AddressScript } from './address_script';
import type { InputSize } from './send_size';
import type { SendRequest } from './sign_send';
import type { UtxoNetwork } from './utxo_network';

/** A network with the ways in which its wallets make addresses of a phrase. `Path` names them. */
export interface UtxoChain<Path extends string> extends UtxoNetwork {
  /** What people are told of each way, that of new wallets first. */
  readonly paths: Readonly<Record<Path, string>>;
  /** Null: the restore leaves it open. Throws a `RangeError` for a name that is none. */
  readonly pathFromDerivation: (derivation?: WalletDerivation | null) => Path | null;
  readonly keyFile: PathKeyFile<Path>;
  readonly inputSizes: Readonly<Record<Path, InputSize>>;
  readonly accountKeyJob: BackgroundJob<AccountPhrase<Path>, string>;
  readonly scriptsJob: BackgroundJob<ScriptRange<Path>, AddressScript[]>;
  readonly signJob: BackgroundJob<SendRequest<Path>, string>;
}
