/*
 * Checks the sign-in input of a page and completes it with the page's host and the wallet's
 * address. Input of the wrong shape throws an `EthRpcError`, while a well-formed one for another
 * host, address or chain throws a `SolanaDappRefusal`. The length is checked last, on the finished
 * message.
 */
import { isJsonObject } from '#/core/utils/json_object';
import { EthRpcError } from '../frame/eth_rpc_error';
import { SolanaDappRefusal } from './solana_dapp_refusal';
import { type SolanaSignIn, signInFields, solanaSignInMessage } from './solana_sign_in';

const chains: readonly string[] = ['solana:mainnet', 'mainnet', 'solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp'];

/** In bytes. */
export const longestMessage = 16_384;

const tooLong = () => EthRpcError.invalidParams('the sign-in message is too long');

/** What the page wants signed, for its own host and this wallet only. Throws an `EthRpcError` or a `SolanaDappRefusal`. */
export function readSolanaSignIn(value: unknown, host: string, address: string): SolanaSignIn {
  const input = value ?? {};
  if (!isJsonObject(input)) {
    throw EthRpcError.invalidParams('the sign-in input is not an object');
  }
  // Only the known fields are read, and missing or empty ones become null.
  const given = Object.fromEntries(signInFields.map((field) => [field, textIn(input[field], field)]));
  const { domain = null, chainId = null } = given;
  const resources = resourcesIn(input.resources);
  // Case doesn't matter in host names. The page's own spelling is what ends up in the message.
  if (domain !== null && domain.toLowerCase() !== host.toLowerCase()) {
    throw new SolanaDappRefusal('signInMismatch', domain);
  }
  // Compared exactly, since upper and lower case differ in base58.
  if (given.address && given.address !== address) {
    throw new SolanaDappRefusal('signInMismatch', given.address);
  }
  if (chainId !== null && !chains.includes(chainId)) {
    throw new SolanaDappRefusal('signInMismatch', chainId);
  }
  const signIn = { ...given, domain: domain ?? host, address, resources } as SolanaSignIn;
  if (new TextEncoder().encode(solanaSignInMessage(signIn)).length > longestMessage) {
    throw tooLong();
  }
  return signIn;
}

function textIn(value: unknown, field: string): string | null {
  const text = value ?? '';
  if (typeof text !== 'string') {
    throw EthRpcError.invalidParams(`${field} is not text`);
  }
  // The message is made of lines, so a break inside a value could pass for another field.
  if (/[\r\n]/.test(text)) {
    throw EthRpcError.invalidParams(`${field} holds a line break`);
  }
  // UTF-8 needs at least one byte per UTF-16 unit, so such a text can't fit. The reverse doesn't
  // hold: “€” is one unit but three bytes, so the whole message is measured in bytes later.
  if (text.length > longestMessage) {
    throw tooLong();
  }
  return text === '' ? null : text;
}

function resourcesIn(value: unknown): readonly string[] | null {
  const resources = value ?? null;
  if (resources !== null && !Array.isArray(resources)) {
    throw EthRpcError.invalidParams('resources is not a list');
  }
  // Null skips this check and stays null; an empty list passes and stays a list.
  if (resources?.some((resource: unknown) => typeof resource !== 'string' || /[\r\n]/.test(resource))) {
    throw EthRpcError.invalidParams('a resource is not one line of text');
  }
  return resources;
}
