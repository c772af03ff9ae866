import { answerCalls, type ChildEvent } from '../children/child_calls';
import { endWithHost } from '../children/end_with_host';
import { cutNetwork } from '../services/network/cut_network';
import { createAppPaths } from '../storage/app_paths';
import { describeError } from './describe_error';
import type { Engine, EngineSettings } from './engine';
import { engineTable } from './engine_table';

const [, , name = ''] = process.argv;
const dataFolder = process.env.RIVEVIR_DATA ?? '';

endWithHost();

const port = {
  post: (message: unknown) => void process.send?.(message),
  onMessage: (listener: (message: unknown) => void) => void process.on('message', listener),
};
const emit = (...event: ChildEvent) => port.post(event);

// Wallet libraries leave some behind when a node is out of reach; that must not end a payment under way.
process.on('unhandledRejection', (reason) =>
  emit('engine.trouble', `goes on after ${describeError(reason)}`),
);
process.on('uncaughtException', (error) => {
  process.send?.(['engine.trouble', `crashed: ${describeError(error)}`], () => process.exit(1));
});

let engine: Engine | null = null;

answerCalls(port, {
  async start(settings: EngineSettings) {
    const create = await engineTable[name]?.();
    const { resolve } = createAppPaths(dataFolder);
    engine = (await create?.({ resolvePath: resolve, emit, settings })) ?? null;
  },
  call(method: string, values: never[]) {
    if (!engine || !Object.hasOwn(engine.methods, method)) {
      throw new TypeError(`The engine "${name}" has no method "${method}".`);
    }
    return engine.methods[method]?.(...values);
  },
  configure: (settings: EngineSettings) => engine?.configure?.(settings),
  cutNetwork,
  close: () => engine?.close?.(),
});
