/** The address of an Electrum server with its scheme: any but "tcp" stands for TLS, and so does none. */
export function electrumUrlFor(nodeAddress: string): string {
  const address = nodeAddress.trim();
  const [, scheme = '', rest = address] = /^(.+?):\/\/(.*)$/s.exec(address) ?? [];
  return `${scheme.toLowerCase() === 'tcp' ? 'tcp' : 'ssl'}://${rest}`;
}
