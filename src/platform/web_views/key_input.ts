import type { WebInput } from './web_views_host';

/** What these keys do together with Ctrl, or with Command on a Mac. Pasting comes as text. */
const commands: Readonly<Record<string, string>> = {
  a: 'selectAll',
  c: 'copy',
  x: 'cut',
  y: 'redo',
  z: 'undo',
};

/** Null for a key whose text the field takes first: that of an input method, a dead key, and what is pasted. */
export function keyInput(event: KeyboardEvent): WebInput | null {
  const { key, code, keyCode, repeat: isRepeat } = event;
  const isShortcut = (event.ctrlKey || event.metaKey) && !event.getModifierState('AltGraph');
  const isCharacter = [...key].length === 1;
  if (event.isComposing || keyCode === 229 || key === 'Dead' || key === 'Unidentified') {
    return null;
  }
  if ((isShortcut && key.toLowerCase() === 'v') || (event.shiftKey && key === 'Insert')) {
    return null;
  }
  const command = isShortcut ? (commands[key.toLowerCase()] ?? '') : '';
  return {
    kind: 'key',
    isDown: event.type === 'keydown',
    key,
    code,
    keyCode,
    modifiers: modifiersOf(event),
    isRepeat,
    text: key === 'Enter' ? '\r' : isCharacter && !isShortcut ? key : '',
    command: command === 'undo' && event.shiftKey ? 'redo' : command,
  };
}

/** The sum of Alt 1, Ctrl 2, Meta 4, Shift 8. */
export function modifiersOf({
  altKey,
  ctrlKey,
  metaKey,
  shiftKey,
}: Pick<MouseEvent, 'altKey' | 'ctrlKey' | 'metaKey' | 'shiftKey'>): number {
  return (altKey ? 1 : 0) + (ctrlKey ? 2 : 0) + (metaKey ? 4 : 0) + (shiftKey ? 8 : 0);
}
