import { Value } from '#/toolkit/value';

export type NodeConnectionState = 'connected' | 'connecting' | 'disconnected';

/** The node that a wallet talks to, by the address that the wallet was given. */
export class Node extends Value<{ address: string; state: NodeConnectionState }> {
  override toString(): string {
    return `Node(${this.address}, ${this.state})`;
  }
}
