const assetId = /^ethereum:(0x[0-9a-f]{40})$/i;

export function erc20AssetId(contract: string): string {
  return `ethereum:${contract.toLowerCase()}`;
}

/** The contract in small letters. Null: the id is not of an Ethereum token. */
export function erc20ContractOf(id: string): string | null {
  return id.startsWith('ethereum:') ? (assetId.exec(id)?.[1]?.toLowerCase() ?? null) : null;
}
