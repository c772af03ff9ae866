/*
 * Derives both key pairs and the address of a wallet from its one secret, so that only this secret
 * has to be kept. The view secret is the Keccak-256 hash of the spend secret.
 */
import { ed25519 } from '@noble/curves/ed25519.js';
import { practiceAddressOf } from '#/core/address/codecs/practice_zano_address';
import { keccak256 } from '#/core/crypto/keccak256';

interface KeyPair {
  readonly secret: Uint8Array;
  readonly public: Uint8Array;
}

/** All that follows from a wallet's secret. */
export interface WalletKeys {
  readonly spend: KeyPair;
  readonly view: KeyPair;
  readonly address: string;
}

export function walletKeysOf(secret: Uint8Array): WalletKeys {
  const spend = keyPairOf(secret);
  const view = keyPairOf(keccak256(secret));
  return { spend, view, address: practiceAddressOf(spend.public, view.public) };
}

function keyPairOf(secret: Uint8Array): KeyPair {
  return { secret, public: ed25519.getPublicKey(secret) };
}
