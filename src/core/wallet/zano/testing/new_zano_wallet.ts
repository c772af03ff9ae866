import { FakeClock } from '#/platform/clock/fake_clock';
import { FakeFileSystem } from '#/platform/files/fake_file_system';
import { EngineGate } from '../engine_gate';
import { ZanoFfiWallet } from '../zano_ffi_wallet';
import { FakeZanoEngine } from './fake_zano_engine';

const firstNode = 'https://first.test:443';

/** A wallet over an engine that does as the test says, with nodes that the test names. */
export function newZanoWallet({
  engine = new FakeZanoEngine(),
  files = new FakeFileSystem(() => 0),
  clock = new FakeClock(),
  gate = new EngineGate({ engines: engine.engines, files }),
} = {}) {
  const nodes = {
    /** What the next failovers find. */
    next: [] as (string | Promise<string>)[],
    /** What each failover left out. */
    tried: [] as string[][],
    isReachable: async (_url: string) => true,
  };
  const settings = { hidesDust: false };
  const wallet = new ZanoFfiWallet(
    { path: '/support/wallet_zano_1', password: 'a password' },
    {
      gate,
      files,
      clock,
      nodeUrl: firstNode,
      nodeFailover: async (_current, tried) => {
        nodes.tried.push([...tried]);
        return nodes.next.shift() ?? null;
      },
      nodeHealthCheck: (url) => nodes.isReachable(url),
      hidesDust: () => settings.hidesDust,
    },
  );
  return { clock, engine, files, gate, nodes, settings, wallet };
}

/** What the engine tells of a wallet that is synced. Tests change what matters to them. */
export const syncedStatus = {
  current_wallet_height: 1_000,
  current_daemon_height: 1_000,
  wallet_state: 2,
  is_in_long_refresh: false,
  is_daemon_connected: true,
  sync_speed: 0,
  progress: 100,
};
