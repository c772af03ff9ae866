/*
 * Encodes the call data for reading the bridge's contracts and for paying into its router.
 * Questions without an argument are encoded once, when the module loads, and reused as constant
 * strings. For a deposit, the route alone picks one of three contract functions, and the swap path
 * is built in the shape which that function takes. The results are hex strings with 0x in front,
 * ready to be sent.
 */
import { bytesToHex, concatBytes, hexToBytes } from '@noble/hashes/utils.js';
import { createContract } from 'micro-eth-signer/abi.js';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { BridgeDepositRoute } from '../../../domain/bridge/bridge_deposit_route';
import { etherAddress } from '../../../domain/bridge/payout_destinations';

const number = { type: 'uint256' } as const;
const address = { type: 'address' } as const;
const bytes = { type: 'bytes' } as const;

/**
 * No outputs are declared, because this contract object only encodes; callers decode the answers
 * themselves.
 */
const reads = createContract([
  { type: 'function', name: 'paused', inputs: [] },
  { type: 'function', name: 'VAULT', inputs: [] },
  { type: 'function', name: 'authorizedDepositors', inputs: [address] },
  { type: 'function', name: 'maxPayloadBytes', inputs: [] },
  { type: 'function', name: 'latestRoundData', inputs: [] },
] as const);

/**
 * A function's name and the order and types of its inputs make up its selector, so a change to any
 * of them calls something else. The input names only tie the values in depositCallData to their
 * places.
 */
const deposits = createContract([
  {
    type: 'function',
    name: 'depositUsdc',
    inputs: [
      { name: 'amountUsdc', ...number },
      { name: 'minDaiOut', ...number },
      { name: 'beneficiary', ...address },
      { name: 'encryptedPayload', ...bytes },
    ],
  },
  {
    type: 'function',
    name: 'depositToken',
    inputs: [
      { name: 'tokenIn', ...address },
      { name: 'amountIn', ...number },
      { name: 'minUsdcOut', ...number },
      { name: 'minDaiOut', ...number },
      { name: 'beneficiary', ...address },
      { name: 'path', ...bytes },
      { name: 'encryptedPayload', ...bytes },
      { name: 'deadline', ...number },
    ],
  },
  {
    type: 'function',
    name: 'depositEth',
    inputs: [
      { name: 'minUsdcOut', ...number },
      { name: 'minDaiOut', ...number },
      { name: 'beneficiary', ...address },
      {
        name: 'path',
        type: 'tuple[]',
        components: [
          { name: 'intermediateCurrency', ...address },
          { name: 'fee', type: 'uint24' },
          { name: 'tickSpacing', type: 'int24' },
          { name: 'hooks', ...address },
          { name: 'hookData', ...bytes },
        ],
      },
      { name: 'encryptedPayload', ...bytes },
      { name: 'deadline', ...number },
    ],
  },
] as const);

/** What the bridge's contracts are asked. */
export const routerQuestions = {
  paused: hexadecimal(reads.paused.encodeInput()),
  vault: hexadecimal(reads.VAULT.encodeInput()),
  maxPayloadBytes: hexadecimal(reads.maxPayloadBytes.encodeInput()),
  latestRoundData: hexadecimal(reads.latestRoundData.encodeInput()),
  authorizedDepositors: (router: string) => hexadecimal(reads.authorizedDepositors.encodeInput(router)),
} as const;

/**
 * One shape for all three deposit functions; each encodes only the fields that it has inputs for.
 * The amount is in the smallest unit of the deposited asset.
 */
export interface EthereumDepositCall {
  readonly route: BridgeDepositRoute;
  readonly amount: bigint;
  /** With 6 and with 18 decimals. */
  readonly minUsdcOut: bigint;
  readonly minDaiOut: bigint;
  readonly beneficiary: string;
  readonly envelope: Uint8Array;
  /** In seconds since the epoch. */
  readonly deadline: bigint;
}

const usdc = VerifiedAssets.usdcOnEthereum.contract ?? '';

export function depositCallData(call: EthereumDepositCall): string {
  const { amount, beneficiary, deadline, envelope: encryptedPayload, minDaiOut, minUsdcOut, route } = call;
  const minimums = { minUsdcOut, minDaiOut };
  // USDC needs no swap, so this function has no input for a path, a minimum of USDC or a deadline.
  if (BridgeDepositRoute.isPsmDirect(route)) {
    return hexadecimal(
      deposits.depositUsdc.encodeInput({ amountUsdc: amount, minDaiOut, beneficiary, encryptedPayload }),
    );
  }
  // The amount is missing from this call data: ether travels as the value of the transaction,
  // which the caller must set to the same amount.
  if (BridgeDepositRoute.isNative(route)) {
    const pool = {
      intermediateCurrency: usdc,
      fee: BigInt(route.feeTier),
      tickSpacing: BigInt(route.tickSpacing),
      hooks: etherAddress,
      hookData: new Uint8Array(),
    };
    return hexadecimal(
      deposits.depositEth.encodeInput({
        ...minimums,
        beneficiary,
        path: [pool],
        encryptedPayload,
        deadline,
      }),
    );
  }
  // The path is packed without padding: 20 bytes of the token paid in, 3 bytes of fee, 20 bytes of
  // USDC, 43 in all. The order is the direction of the swap.
  return hexadecimal(
    deposits.depositToken.encodeInput({
      tokenIn: route.address,
      amountIn: amount,
      ...minimums,
      beneficiary,
      path: concatBytes(accountBytes(route.address), feeBytes(route.feeTier), accountBytes(usdc)),
      encryptedPayload,
      deadline,
    }),
  );
}

function hexadecimal(callData: Uint8Array): string {
  return `0x${bytesToHex(callData)}`;
}

function accountBytes(account: string): Uint8Array {
  return hexToBytes(account.slice(2));
}

/**
 * Always three bytes, since the path has no separators: 3000 is bb8 in hex and becomes 000bb8. A
 * tier of 2^24 or more would not fit; liveDepositRoute refuses such a tier from the bridge's list.
 */
function feeBytes(feeTier: number): Uint8Array {
  return hexToBytes(feeTier.toString(16).padStart(6, '0'));
}
