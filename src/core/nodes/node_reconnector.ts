import { token } from '#/toolkit/locator';
import type { DaemonNode } from './daemon_node';

export interface ReconnectOptions {
  /** Default: false. */
  readonly userInitiated?: boolean;
}

/** Brings the open wallet to another node. */
export interface NodeReconnector {
  /** False: the wallet goes there later, or none of that coin is open. Rejects with what the wallet throws. */
  reconnect(node: DaemonNode, options?: ReconnectOptions): Promise<boolean>;
}

export const nodeReconnectorToken = token<NodeReconnector>('NodeReconnector');
