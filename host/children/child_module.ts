import { fileURLToPath } from 'node:url';

/** Modules that run in a process or thread of their own: each is an entry of the host's build. */
type ChildModule =
  'cloud_folder_process' | 'databases_worker' | 'engine_process' | 'monero_thread' | 'web_pages_process';

/** The file to start. The build puts it beside the host; tests run from the sources and build it when asked. */
export async function childModule(name: ChildModule): Promise<string> {
  if (import.meta.env.MODE === 'test') {
    const { buildForTests } = await import('./build_for_tests');
    return `${await buildForTests()}/${name}.js`;
  }
  return fileURLToPath(new URL(`./${name}.js`, import.meta.url));
}
