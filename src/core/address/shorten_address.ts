const longest = 16;

function shortenerOf(start: number): (address: string) => string {
  return (address) =>
    address.length > longest ? `${address.slice(0, start)}…${address.slice(-6)}` : address;
}

/** "ZxBvJDuF…nrMTBp" */
export const shortenAddress = shortenerOf(8);

/** "0x71C7656E…d8976F": of Ethereum's addresses the first two characters tell nothing. */
export const shortenEthAddress = shortenerOf(10);
