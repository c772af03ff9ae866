import type { BackgroundJob } from '#/platform/jobs/background_jobs';
import type { SolanaAccountPhrase } from '../keys/solana_keys';
import type { SignedSolanaBytes, SignedSolanaSend, SolanaSigningOrder } from './sign_solana_send';

const signing = () => import('./sign_solana_send');

export const signSolanaSendJob: BackgroundJob<SolanaSigningOrder, SignedSolanaSend> = {
  name: 'signSolanaSend',
  load: async () => (await signing()).signSolanaSend,
};

export const signSolanaBytesJob: BackgroundJob<
  { readonly account: SolanaAccountPhrase; readonly bytes: Uint8Array },
  SignedSolanaBytes
> = {
  name: 'signSolanaBytes',
  load: async () => (await signing()).signSolanaBytes,
};
