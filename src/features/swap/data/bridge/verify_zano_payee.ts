/*
 * Checks a Zano address before a swap pays to it: first by its kind, then by asking the bridge. If
 * the bridge can't be asked, the pattern of the address decides instead.
 */
import { classifyZanoAddress, ZanoAddressKind, zanoAddressPattern } from '#/core/coins/zano_address';
import { type AppException, NetworkException, ServerException } from '#/core/error/exceptions';
import type { TindralDollarBridgeClient } from './tindral_dollar_bridge_client';

interface ZanoPayee {
  readonly address: string;
  /** Of what is swapped. */
  readonly symbol: string;
  /**
   * The caller picks the class, so refusals arrive as the kind of exception that its own flow
   * handles.
   */
  readonly Refusal: new (message: string) => AppException;
}

/**
 * Gives the address, without blanks, once the bridge has said that it can pay there. Nothing that the bridge answers puts
 * another one in its place.
 */
export async function verifyZanoPayee(
  client: Pick<TindralDollarBridgeClient, 'queryWalletAddress'>,
  { address: text, Refusal, symbol }: ZanoPayee,
): Promise<string> {
  // Trimmed first, since the comparison with the bridge's answer below is exact.
  const address = text.trim();
  switch (classifyZanoAddress(address)) {
    case ZanoAddressKind.gateway:
    case ZanoAddressKind.integratedGateway:
      throw new Refusal(
        'Gateway addresses are temporarily disabled on the Zano network — use a regular Zano address',
      );
    case ZanoAddressKind.integrated:
    case ZanoAddressKind.auditableIntegrated:
      throw new Refusal(`${symbol} swaps pay a regular Zano address — use one without a payment ID`);
  }
  const known = await client.queryWalletAddress(address).then(
    ({ baseAddress }) => `${baseAddress ?? ''}`.trim(),
    (error) => {
      // Must come before the wider test below: a 400 is a verdict on the address, while other
      // server errors only mean that there was no verdict.
      if (error instanceof ServerException && error.statusCode === 400) {
        throw new Refusal('The bridge rejected that Zano address — check it and try again');
      }
      if (!(error instanceof ServerException || error instanceof NetworkException)) {
        throw error;
      }
      if (!zanoAddressPattern.test(address)) {
        throw new Refusal('That does not look like a valid Zano address');
      }
      // Stands for "no other address named", so the comparison below lets the user's address
      // through.
      return '';
    },
  );
  // An answer without a base address passes. One that differs stops the swap instead of replacing
  // what the user typed.
  if (known !== '' && known !== address) {
    throw new Refusal(
      'The bridge named another Zano address than yours, so nothing was sent. Try again later.',
    );
  }
  return address;
}
