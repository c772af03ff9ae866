import { isValidTronAddress } from '../../address/codecs/tron_address';

export function tronTokenAssetId(contract: string): string {
  return `tron:${contract.trim()}`;
}

/** Null: the id is not of a Tron token. */
export function tronTokenContractOf(assetId: string): string | null {
  const contract = assetId.startsWith('tron:') ? assetId.slice(5) : '';
  return isValidTronAddress(contract) ? contract : null;
}
