import type { JsonObject } from '../../utils/json_object';
import { asInt } from '../engine/engine_value';

/** What the engine says of its wallet's sync. */
export interface EngineStatus {
  readonly walletHeight: number;
  /** Below 1 while the daemon has not answered. */
  readonly daemonHeight: number;
  /** 2: the engine is idle. 3: the wallet is in an error state. */
  readonly walletState: number;
  /** A long stretch of the chain is being read; meanwhile the engine refuses some requests. */
  readonly isInLongRefresh: boolean;
  readonly isDaemonConnected: boolean;
  /** 0 while nothing is loaded. */
  readonly syncSpeed: number;
  /** Of this run, in percent. */
  readonly progress: number;
}

export function readEngineStatus(values: JsonObject): EngineStatus {
  return {
    walletHeight: asInt(values.current_wallet_height),
    daemonHeight: asInt(values.current_daemon_height),
    walletState: asInt(values.wallet_state),
    isInLongRefresh: values.is_in_long_refresh === true,
    isDaemonConnected: values.is_daemon_connected === true,
    syncSpeed: asInt(values.sync_speed),
    progress: asInt(values.progress),
  };
}

export function isCaughtUpInLongRefresh(status: EngineStatus): boolean {
  const { walletHeight, daemonHeight, isInLongRefresh } = status;
  return daemonHeight > 0 && isInLongRefresh && walletHeight >= daemonHeight - 1;
}

export function isStuckAtZeroHeight({
  walletHeight,
  daemonHeight,
  isDaemonConnected,
}: EngineStatus): boolean {
  return isDaemonConnected && daemonHeight >= 1 && walletHeight === 0;
}

/** The wallet's file gives the engine nothing to go on from. */
export function isUnscannableEmptyCache(status: EngineStatus): boolean {
  return isStuckAtZeroHeight(status) && !status.isInLongRefresh && status.walletState === 2;
}
