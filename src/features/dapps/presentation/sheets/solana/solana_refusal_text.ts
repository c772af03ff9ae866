/*
 * Finds the words for a refusal. A mismatched sign-in whose detail names a site gets the warning
 * with both hosts; the rest, also a mismatch without a detail, goes by its reason.
 */
import { isValidSolanaAddress } from '#/core/address/codecs/is_valid_solana_address';
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import { SolanaDappMessages } from '#/l10n/solana_dapp_messages';
import type { SolanaRefusalNotice } from '../../../solana/solana_requests';
import { shownDomain } from '../shown_domain';

const network = /^(?:solana:.*|mainnet|devnet|testnet|localnet)$/;

/** Why the wallet has refused it. */
export function solanaRefusalText({ refusal, requester }: SolanaRefusalNotice): string {
  const { detail, reason } = refusal;
  return reason === 'signInMismatch' && detail !== null && namesSite(detail)
    ? AccountDappMessages.xBrowserEthSignDomainMismatch(shownDomain(detail), requester.host)
    : SolanaDappMessages.refusals[reason];
}

/**
 * Decides by exclusion: "testnet" is a network, but "testnet.example" counts as a site.
 */
function namesSite(detail: string): boolean {
  return !network.test(detail) && !isValidSolanaAddress(detail);
}
