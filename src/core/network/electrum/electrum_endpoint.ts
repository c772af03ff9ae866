/*
 * Reads and writes a server's address as "host:port", with the TLS flag kept apart from the text.
 */
import { Value } from '#/toolkit/value';

export class ElectrumEndpoint extends Value<{ host: string; port: number; tls: boolean }> {
  /** Reads "host:port"; null for any other text. */
  static tryParse(text: string, tls: boolean): ElectrumEndpoint | null {
    // Without a match the list is empty, which leaves both undefined and gives null below.
    const [, host, port] = /^([^:]+):(\d+)$/.exec(text) ?? [];
    return host && port ? new ElectrumEndpoint({ host, port: Number(port), tls }) : null;
  }

  override toString(): string {
    return `${this.host}:${this.port}`;
  }
}
