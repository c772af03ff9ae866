/*
 * Turns the router's custom errors into sentences for the user. The first four bytes of the revert
 * data are compared with the hashes of known error signatures; the error's arguments are not read.
 * Anything unknown comes back as the same exception.
 */
import { bytesToHex } from '@noble/hashes/utils.js';
import { keccak256 } from '#/core/crypto/keccak256';
import { ContractRevertException } from '#/core/error/transaction_errors';

/**
 * Each text is hashed as it stands, so a space or another type name would give a selector that
 * never matches.
 */
const signatures = [
  'InsufficientUsdcOut(uint256,uint256)',
  'InsufficientDaiOut(uint256,uint256)',
  'Expired(uint256,uint256)',
  'PathInputMismatch(address,address)',
  'PathOutputMismatch(address,address)',
  'V4PathEndMismatch(address,address)',
  'HookNotAllowed(address)',
  'UseDepositUsdc()',
  'UseDepositDai()',
  'EnforcedPause()',
  'ZeroAmount()',
];

const belowMinimum = 'The price moved past the protected minimum — get a fresh quote and try again';

const sentences: Readonly<Record<string, string>> = {
  InsufficientUsdcOut: belowMinimum,
  InsufficientDaiOut: belowMinimum,
  Expired: 'The deposit deadline passed before the transaction landed — try again',
  EnforcedPause: 'Bridge deposits are paused right now — try again later',
  ZeroAmount: 'The deposit amount reached the bridge as zero',
};

/**
 * Two characters for 0x and eight for four bytes.
 */
const selectorLength = 10;

/** Why the router refuses a deposit, where it says so in its own way. */
export function explainRevert(revert: ContractRevertException): ContractRevertException {
  const selector = (revert.revertData ?? '').slice(0, selectorLength).toLowerCase();
  const signature = signatures.find((text) => selectorOf(text) === selector);
  if (!signature) {
    return revert;
  }
  const name = signature.slice(0, signature.indexOf('('));
  // Known errors without a sentence of their own, such as HookNotAllowed, are shown by name.
  const message = sentences[name] ?? `The bridge router refused the deposit (${name})`;
  return new ContractRevertException(message, revert.revertData);
}

function selectorOf(signature: string): string {
  return `0x${bytesToHex(keccak256(new TextEncoder().encode(signature))).slice(0, selectorLength - 2)}`;
}
