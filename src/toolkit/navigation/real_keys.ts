import type { Cancel } from '../cancel';

let areUsed = false;

/** Whether somebody goes on with keys that are no part of the screen. */
export const usesRealKeys = (): boolean => areUsed;

export function noteRealKeys(): Cancel {
  const ending = new AbortController();
  const options = { signal: ending.signal, capture: true };
  const note = ({ code }: KeyboardEvent) => {
    areUsed = code !== ''; // It says where a key lies, which those on the screen don't know.
  };
  const forget = () => {
    areUsed = false;
  };
  window.addEventListener('keydown', note, options);
  window.addEventListener('pointerdown', forget, options);
  return () => ending.abort();
}
