/*
 * Encodes the calls that the TRON router understands, as plain hexadecimal, and contacts nobody
 * itself. The quote and the deposit both carry the note inside a composed message with the same
 * options, so that the router prices what is later sent.
 */
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { createContract } from 'micro-eth-signer/abi.js';
import { etherAddress } from '../../../domain/bridge/payout_destinations';

const number = { type: 'uint256' } as const;
const bytes = { type: 'bytes' } as const;

/**
 * Names and argument types decide the selector of each call, so changing one calls a different
 * function. `compose` is never called: it is here only to encode its arguments. `as const` keeps
 * the literal types from which the library derives the arguments.
 */
const router = createContract([
  { type: 'function', name: 'paused', inputs: [] },
  { type: 'function', name: 'ethRecipientAddress', inputs: [] },
  { type: 'function', name: 'maxPayloadBytes', inputs: [] },
  {
    type: 'function',
    name: 'quoteDeposit',
    inputs: [
      { name: 'amountLD', ...number },
      { name: 'extraOptions', ...bytes },
      { name: 'composeMsg', ...bytes },
    ],
  },
  {
    type: 'function',
    name: 'depositWithPayload',
    inputs: [
      {
        name: 'p',
        type: 'tuple',
        components: [
          { name: 'amountLD', ...number },
          { name: 'minAmountLD', ...number },
          { name: 'extraOptions', ...bytes },
          { name: 'composeMsg', ...bytes },
          { name: 'encryptedPayload', ...bytes },
        ],
      },
    ],
  },
  {
    type: 'function',
    name: 'compose',
    inputs: [
      { name: 'minDaiOut', ...number },
      { name: 'deadline', ...number },
      { name: 'beneficiary', type: 'address' },
      { name: 'payload', ...bytes },
    ],
  },
] as const);

/** Pay for 750,000 gas on Ethereum, with which the message there is read. */
const extraOptions = hexToBytes('0003010013030000000000000000000000000000000b71b0');
const selectorLength = 4;

/** What the router is asked. In hexadecimal without "0x", as all of these. */
export const tronRouterQuestions = {
  paused: bytesToHex(router.paused.encodeInput()),
  recipient: bytesToHex(router.ethRecipientAddress.encodeInput()),
  maxPayloadBytes: bytesToHex(router.maxPayloadBytes.encodeInput()),
  // Must match `tronDepositData` in its options and message, or the fee would be quoted for
  // another crossing.
  quote: (amountLD: bigint, composeMsg: Uint8Array) =>
    bytesToHex(router.quoteDeposit.encodeInput({ amountLD, extraOptions, composeMsg })),
} as const;

/** What crosses over to Ethereum with the dollars. */
export function composeMessage(payload: Uint8Array): Uint8Array {
  const message = { minDaiOut: 0n, deadline: 0n, beneficiary: etherAddress, payload };
  // Cuts off the 4 bytes of the selector, because the message consists of the encoded arguments
  // alone. With both numbers at 0, only `payload` differs between deposits.
  return router.compose.encodeInput(message).subarray(selectorLength);
}

interface TronDepositCall {
  readonly amount: bigint;
  /** What has to arrive on Ethereum. */
  readonly minAmount: bigint;
  /**
   * Travels twice in the call data, inside the composed message and as `encryptedPayload`, so each
   * extra byte of the note counts double.
   */
  readonly envelope: Uint8Array;
}

/**
 * The function has a single argument, a tuple, so its fields are passed directly without a `p`
 * around them.
 */
export function tronDepositData({ amount, envelope, minAmount }: TronDepositCall): string {
  return bytesToHex(
    router.depositWithPayload.encodeInput({
      amountLD: amount,
      minAmountLD: minAmount,
      extraOptions,
      composeMsg: composeMessage(envelope),
      encryptedPayload: envelope,
    }),
  );
}
