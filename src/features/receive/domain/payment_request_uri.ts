/*
 * Chooses the form of link that fits the asset of a payment request. Both public builders ask
 * `chainUriOf` first and differ only where it returns null, so for the other assets the QR code
 * and the shared text are the same.
 */
import type { Asset } from '#/core/assets/asset';
import { solanaMintOf } from '#/core/wallet/solana/solana_mint_of';
import { buildBitcoinCashPaymentUri, buildBitcoinPaymentUri } from './bitcoin_payment_uris';
import { buildEthereumPaymentUri, buildEthereumTokenPaymentUri } from './ethereum_payment_uris';
import { buildMoneroPaymentUri } from './monero_payment_uri';
import type { RequestedPayment } from './requested_payment';
import { buildSolanaPaymentUri } from './solana_payment_uri';
import { buildZanoPayLink, buildZanoPaymentDeepLink } from './zano_payment_links';
import { buildZcashPaymentUri } from './zcash_payment_uri';

/** TRON has no form of link that wallets agree on. */
export function hasPaymentRequestUri({ chain }: Asset): boolean {
  return chain !== 'tron';
}

/** What the QR code says, for wallets to read. */
export function buildPaymentUri(payment: RequestedPayment): string {
  return chainUriOf(payment) ?? buildZanoPaymentDeepLink(payment);
}

/** What is copied and shared, for people to open. */
export function buildShareablePaymentLink(payment: RequestedPayment): string {
  return chainUriOf(payment) ?? buildZanoPayLink(payment);
}

/** Null for what Zano's own two links are for. */
function chainUriOf({ address, amount, asset, memo }: RequestedPayment): string | null {
  if (!hasPaymentRequestUri(asset)) {
    // Comes before the choice by id, so tokens on TRON get the bare address too.
    return address;
  }
  // Goes by the id and not by the chain, since a token on Ethereum must not get the link that asks
  // for ether.
  switch (asset.id) {
    case 'monero:native':
      return buildMoneroPaymentUri(address, amount);
    case 'bitcoin:native':
      return buildBitcoinPaymentUri(address, amount);
    case 'bitcoincash:native':
      return buildBitcoinCashPaymentUri(address, amount);
    case 'ethereum:native':
      return buildEthereumPaymentUri(address, amount);
    case 'zcash:native':
      return buildZcashPaymentUri(address, amount, memo);
  }
  if (asset.chain === 'solana') {
    // The mint tells a token from SOL, so one builder serves both.
    return buildSolanaPaymentUri(address, amount, asset.decimals, solanaMintOf(asset.id));
  }
  // A token's link is addressed to its contract, and the receiver becomes a parameter of the
  // transfer.
  return asset.chain === 'ethereum' && asset.contract
    ? buildEthereumTokenPaymentUri(address, amount, asset.contract, asset.decimals)
    : null;
}
