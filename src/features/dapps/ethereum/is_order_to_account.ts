import type { EthTypedDataSummary } from './eth_typed_data';

/** Orders that a contract passes on to the account named there. The domain names that contract only. */
const accountFields: Readonly<Record<string, string>> = {
  PackedUserOperation: 'sender',
  Delegation: 'delegator',
};

/** Whether a program in this account would take the signed data for its owner's word. */
export function isOrderToAccount(
  { fields, primaryType, verifyingContract }: EthTypedDataSummary,
  account: string,
): boolean {
  const isAccount = (address: string | null) => address?.toLowerCase() === account.toLowerCase();
  const field = Object.hasOwn(accountFields, primaryType) ? accountFields[primaryType] : null;
  return isAccount(verifyingContract) || fields.some(([path, value]) => path === field && isAccount(value));
}
