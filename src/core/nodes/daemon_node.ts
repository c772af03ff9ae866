import { Value } from '#/toolkit/value';
import type { CoinType } from '../coins/coin_type';
import { presetsOf } from './presets_of';
import { readNodeAddress } from './read_node_address';

/** Some mobile carriers let nothing through to these. */
const carrierBlockedPorts: readonly (number | null)[] = [11_211];

/** A server that a chain's wallet can talk to. Its address is its identity: compare that, not the whole record. */
export class DaemonNode extends Value<{
  readonly coin: CoinType;
  readonly label: string;
  /** "host:port". */
  readonly address: string;
  /** "https" or "http"; for Electrum "tcp", while every other scheme means TLS. */
  readonly scheme: string;
  readonly countryCode: string | null;
  readonly region: string | null;
}> {
  /** A node that the user typed. Null when the text is no address. */
  static custom(
    coin: CoinType,
    text: string,
    { label }: { readonly label?: string } = {},
  ): DaemonNode | null {
    const node = readNodeAddress(text.trim());
    return (
      node && new DaemonNode({ coin, ...node, label: label || node.address, countryCode: null, region: null })
    );
  }

  get url(): string {
    return `${this.scheme}://${this.address}`;
  }

  get port(): number | null {
    const port = this.address.slice(this.address.lastIndexOf(':') + 1);
    return /^\d+$/.test(port) ? Number(port) : null;
  }

  get carrierBlockedPort(): boolean {
    return carrierBlockedPorts.includes(this.port);
  }

  get isPreset(): boolean {
    return presetsOf(this.coin).some(({ address }) => address === this.address);
  }

  override toString(): string {
    return `DaemonNode(${this.coin.name}, ${this.label}, ${this.address})`;
  }
}
