import type { BackgroundJobs } from '#/platform/jobs/background_jobs';
import { WalletException } from '../../../error/exceptions';
import type { SolanaAccountPhrase } from '../keys/solana_keys';
import type { SolanaAccess } from '../solana_access';
import type { SignedSolanaSend, SolanaSigningOrder } from './sign_solana_send';
import { signSolanaBytesJob, signSolanaSendJob } from './solana_signing_job';

interface SolanaSignerParts {
  readonly access: SolanaAccess;
  readonly jobs: BackgroundJobs;
  readonly readPhrase: () => Promise<SolanaAccountPhrase>;
}

/** Signs with the wallet's key, which is read anew each time and ends with the worker that it is derived in. */
export class SolanaSigner {
  readonly #parts: SolanaSignerParts;

  constructor(parts: SolanaSignerParts) {
    this.#parts = parts;
  }

  async signSend(order: Omit<SolanaSigningOrder, 'account'>): Promise<SignedSolanaSend> {
    const { jobs, readPhrase } = this.#parts;
    const { address } = this.#parts.access.state();
    const account = await readPhrase();
    return ownKey(address, await jobs.run(signSolanaSendJob, { ...order, account }));
  }

  async signBytes(bytes: Uint8Array): Promise<Uint8Array> {
    const { jobs, readPhrase } = this.#parts;
    const { address } = this.#parts.access.state();
    const account = await readPhrase();
    return ownKey(address, await jobs.run(signSolanaBytesJob, { account, bytes })).signature;
  }
}

function ownKey<T extends { readonly signer: string }>(address: string, signed: T): T {
  if (signed.signer !== address) {
    throw new WalletException('The Solana key does not match this wallet');
  }
  return signed;
}
