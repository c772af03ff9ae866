export interface NodeAddress {
  /** In lower case. */
  readonly scheme: string;
  /** "host:port". */
  readonly address: string;
}

const hostLabel = '[A-Za-z0-9](?:[A-Za-z0-9-]*[A-Za-z0-9])?';
const hostAndPort = new RegExp(`^${hostLabel}(?:\\.${hostLabel})*:(\\d+)$`);

/** Reads "host:port" with or without a scheme, "ssl://electrum.test:50002" say. Null for any other text. */
export function readNodeAddress(text: string): NodeAddress | null {
  const [, scheme, address = text] = /^([a-z][a-z0-9+.-]*):\/\/(.*)$/is.exec(text) ?? [];
  const port = Number(hostAndPort.exec(address)?.[1] ?? 0);
  if (port < 1 || port > 65_535) {
    return null;
  }
  return { scheme: scheme?.toLowerCase() ?? (address.endsWith(':443') ? 'https' : 'http'), address };
}
