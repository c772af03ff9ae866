import ownWorldText from './own_world.js?raw';
import pageCameraText from './page_camera.js?raw';
import pageWorldText from './page_world.js?raw';

/** Names the host's own world, and begins the names of its events. */
const mark = 'rivevir';

/** The name under which the own world's half can be found there. */
export const ownWorldName = `${mark}World`;

/** A window that another page opens runs its scripts again when it leaves its first, empty document. */
export const ownWorldScript = `globalThis.${ownWorldName} ??= (${functionIn(ownWorldText)})('${mark}');`;

export function pageWorldScript(scripts: readonly string[], hasCamera: boolean): string {
  // In brackets each is read once. Without them the browser first looks for its end, and a library is a megabyte.
  const functions = scripts.map((script) => `((callHandler) => {\n${script}\n})`);
  const world = `(${functionIn(pageWorldText)})('${mark}', [${functions.join(', ')}]);`;
  return hasCamera ? `(${functionIn(pageCameraText)})('${mark}');\n${world}` : world;
}

function functionIn(module: string): string {
  return module.slice(module.indexOf('function '));
}
