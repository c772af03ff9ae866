import { HostEngines } from '#/platform/engines/host_engines';
import { hostHttpClients } from '#/platform/http/host_http_client';
import { startLocalHost } from '../../../testing/local_host';
import { fundAddress } from '../fund_address';
import { payAddress } from '../pay_address';
import type { PracticeSettings } from '../practice_settings';
import { ZanoCalls } from './zano_calls';

export type PracticeHost = Awaited<ReturnType<typeof startPracticeHost>>;

/** A local host whose practice engines a test drives without a wallet of the app. */
export async function startPracticeHost() {
  const host = await startLocalHost();
  const link = await host.connect();
  const engines = new HostEngines(link);

  /** Initialized, as every wallet does it first. */
  const startEngine = async () => {
    const engine = await engines.start('zano');
    const calls = new ZanoCalls((method, ...values) => engine.call(method, ...values));
    await calls.call('init', '', '/support', 0);
    return calls;
  };
  return {
    dataFolder: host.dataFolder,
    log: host.log,
    stop: () => host.stop(),
    http: hostHttpClients(link.services.http),
    startEngine,
    /** An engine with a new wallet, password "password", that knows the chain. */
    async createWallet(name: string) {
      const engine = await startEngine();
      const { seed } = await engine.call('generate', `/support/${name}`, 'password');
      await engine.startSync();
      const { address } = (await engine.ask('getWalletInfo')).wi;
      return { engine, seed, address };
    },
    configure: (settings: PracticeSettings) =>
      host.control('engines.configure', { engine: 'zano', settings }),
    /** The page has seen it when this resolves. */
    async setOnline(isOnline: boolean) {
      await host.control('connectivity.set', [isOnline ? 'wifi' : 'none']);
      await link.services.connectivity.check();
    },
    fund: (address: string, amount: string, ticker: string) =>
      fundAddress(host.dataFolder, address, amount, ticker),
    pay: (payment: Parameters<typeof payAddress>[1]) => payAddress(host.dataFolder, payment),
  };
}
