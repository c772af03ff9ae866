import { execFile } from 'node:child_process';
import { promisify } from 'node:util';
import type { CoinType } from '../../coins/coin_type';

/** Kills the coin's engine, which is a process below the host: this one, or another with the id `hostId`. */
export async function crashEngine(coin: CoinType | undefined, hostId = process.pid): Promise<void> {
  const { stdout } = await promisify(execFile)('ps', ['-A', '-o', 'pid=,ppid=,args=']);
  for (const line of stdout.split('\n')) {
    const [pid, parent, ...command] = line.trim().split(/\s+/);
    if (coin && Number(parent) === hostId && command.includes(coin.name)) {
      process.kill(Number(pid), 'SIGKILL');
    }
  }
}
