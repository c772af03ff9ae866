import { recoverPersonalSignSigner } from '#/core/wallet/evm/recover_personal_sign_signer';
import { EthRpcError } from '../frame/eth_rpc_error';
import type { EthRpcRequest } from '../frame/eth_rpc_request';
import { hexDataToBytes } from '../frame/hex_data';
import { requireThisChain } from '../frame/require_this_chain';
import { messageBytes } from './message_bytes';

export const chainIdHex = '0x1';
export const networkVersion = '1';

const signatureLength = 65;

/** They sign what nobody can read, or need a connection that stays. */
const refusedMethods = new Set([
  'eth_sign',
  'eth_signTransaction',
  'eth_signTypedData',
  'eth_signTypedData_v1',
  'eth_decrypt',
  'eth_getEncryptionPublicKey',
  'eth_subscribe',
  'eth_unsubscribe',
]);

/** What has the same answer for every page. Null when the wallet has to be asked. Throws an `EthRpcError`. */
export function answerWithoutWallet(request: EthRpcRequest): { readonly result: unknown } | null {
  const { method } = request;
  if (refusedMethods.has(method)) {
    throw EthRpcError.unsupported(method);
  }
  switch (method) {
    case 'eth_chainId':
      return { result: chainIdHex };
    case 'net_version':
      return { result: networkVersion };
    case 'net_listening':
      return { result: true };
    case 'eth_newFilter':
      // `ethers` looks for events in another way only after these words.
      throw new EthRpcError(-32601, `the method ${method} does not exist`);
    case 'wallet_switchEthereumChain':
    case 'wallet_addEthereumChain':
      requireThisChain(request, chainIdHex);
      return { result: null };
    case 'personal_ecRecover':
      return { result: signerOf(request) };
    case 'wallet_sendTransaction':
      // `viem` tries it after each refusal of "eth_sendTransaction", whose reason people read only after this code.
      throw new EthRpcError(-32601, EthRpcError.unsupported(method).message);
    default:
      return null;
  }
}

function signerOf(request: EthRpcRequest): string {
  const message = request.at(0);
  if (typeof message !== 'string') {
    throw EthRpcError.invalidParams('expected [message, signature]');
  }
  const signature = hexDataToBytes(request.at(1));
  if (signature?.length !== signatureLength) {
    throw EthRpcError.invalidParams('signature must be 65 bytes of hex');
  }
  const signer = recoverPersonalSignSigner(messageBytes(message), signature);
  if (signer === null) {
    throw EthRpcError.invalidParams('signature does not recover to an address');
  }
  return signer.toLowerCase();
}
