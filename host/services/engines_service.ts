import { EngineEndedError } from '#/platform/engines/engines';
import type { EnginesHost } from '#/platform/engines/engines_host';
import { childModule } from '../children/child_module';
import type { EngineSettings } from '../engines/engine';
import { EngineChild } from '../engines/engine_child';
import { engineTable } from '../engines/engine_table';
import type { HostEnvironment, HostService } from './host_service';

/** The value of the control command "engines.configure"; it holds for running engines and for later ones. */
export interface EngineConfiguration {
  readonly engine: string;
  readonly settings: EngineSettings;
}

export function createEnginesService(environment: HostEnvironment): HostService<EnginesHost> {
  const running = new Set<{ readonly name: string; readonly child: EngineChild }>();
  const settingsByName = new Map<string, EngineSettings>();

  const settingsOf = (name: string): EngineSettings => ({
    ...settingsByName.get(name),
    isOffline: !environment.isOnline.value,
  });

  const configure = () =>
    Promise.all([...running].map(({ name, child }) => child.configure(settingsOf(name))));

  environment.controls.on('engines.configure', async (value) => {
    const { engine, settings } = value as EngineConfiguration;
    settingsByName.set(engine, settings);
    await configure();
  });
  environment.isOnline.addListener(() => {
    configure().catch(() => {}); // An engine that has ended needs to know nothing.
  });

  // What they hold is older than what the other host has written since.
  void environment.hold.lost.then(() => {
    for (const { child } of running) {
      child.kill();
    }
  });

  return {
    connect(session) {
      const engines = new Map<number, EngineChild>();
      let lastNumber = 0;
      let ended = false;
      session.onEnd(async () => {
        ended = true;
        await Promise.all([...engines.values()].map((child) => child.stop()));
      });
      return {
        async start(name) {
          if (!Object.hasOwn(engineTable, name)) {
            throw new EngineEndedError(`There is no engine "${name}".`);
          }
          await environment.hold.confirm();
          const engineProcess = await childModule('engine_process');
          if (ended) {
            throw new EngineEndedError('The page has ended.');
          }
          lastNumber += 1;
          const number = lastNumber;
          const child = new EngineChild(name, engineProcess, settingsOf(name), environment, (event, value) =>
            session.emit('engines.event', number, event, value),
          );
          const entry = { name, child };
          running.add(entry);
          engines.set(number, child);
          void child.ended.then(() => running.delete(entry) && engines.delete(number));
          await child.started;
          return number;
        },
        async call(number, method, values) {
          await environment.hold.confirm();
          const child = engines.get(number);
          if (!child) {
            throw new EngineEndedError('The engine has ended.');
          }
          return child.call(method, values);
        },
        stop: async (number) => engines.get(number)?.stop(),
        ended: async (number) => engines.get(number)?.ended,
      };
    },
  };
}
