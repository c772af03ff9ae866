import ownWorldText from './own_world.js?raw';
import pageWorldText from './page_world.js?raw';

/** Names the host's own world, and begins the names of its events. */
const mark = 'rivevir';

/** The name under which the own world's half can be found there. */
export const ownWorldName = `${mark}World`;

export const ownWorldScript = `globalThis.${ownWorldName} = (${functionIn(ownWorldText)})('${mark}');`;

export function pageWorldScript(scripts: readonly string[]): string {
  const functions = scripts.map((script) => `(callHandler) => {\n${script}\n}`);
  return `(${functionIn(pageWorldText)})('${mark}', [${functions.join(', ')}]);`;
}

function functionIn(module: string): string {
  return module.slice(module.indexOf('function '));
}
