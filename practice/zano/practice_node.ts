import { Ledger } from '../../host/engines/zano/ledger';
import { ledgerPath } from '../../host/engines/zano/ledger_path';
import { createAppPaths } from '../../host/storage/app_paths';
import { ZanoDaemon } from './zano_daemon';

/**
 * A Zano node that knows what practice wallets do:
 *
 *     const node = await startServer(new PracticeNode());
 *     const app = await startApp({ wallets: ['zano'], settings: { ZANO_NODES: node.url } });
 *     node.follow(app.dataFolder);
 */
export class PracticeNode extends ZanoDaemon {
  /** It hasn't heard of so many of the latest blocks. */
  blocksBehind = 0;
  #ledger: Ledger | null = null;

  /** From now on it tells of the wallets in this data folder. */
  follow(dataFolder: string): void {
    this.#ledger = new Ledger(createAppPaths(dataFolder).resolve(ledgerPath));
  }

  protected override async answer(url: URL, body: string): Promise<unknown> {
    if (this.#ledger) {
      this.height = (await this.#ledger.height()) - this.blocksBehind;
      this.aliases = new Map(
        [...this.#ledger.aliases].flatMap(([alias, { payer, height }]) =>
          payer !== null && height <= this.height ? [[alias, payer]] : [],
        ),
      );
    }
    return super.answer(url, body);
  }
}
