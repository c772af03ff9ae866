import type { WebInput } from '#/platform/web_views/web_views_host';
import type { DevToolsValues } from '../../browser/devtools_pipe';

type Command = readonly [method: string, params: DevToolsValues];

const touchTypes = {
  start: 'touchStart',
  move: 'touchMove',
  end: 'touchEnd',
  cancel: 'touchCancel',
} as const;
const mouseTypes = { press: 'mousePressed', move: 'mouseMoved', release: 'mouseReleased' } as const;

/** `scale` is how large people see the page's own pixels, in which the browser counts. */
export function inputCommand(input: Exclude<WebInput, { kind: 'value' }>, scale: number): Command {
  const placeOf = ({ x, y }: { readonly x: number; readonly y: number }) => ({ x: x / scale, y: y / scale });
  switch (input.kind) {
    case 'touch': {
      const touchPoints = input.points.map((point) => ({ id: point.id, ...placeOf(point) }));
      // The browser took the time when it began, and counts on from there by itself, whoever sets the clock.
      const lateness = Date.now() - input.time;
      const timestamp = (performance.timeOrigin + performance.now() - lateness) / 1000;
      return ['Input.dispatchTouchEvent', { type: touchTypes[input.phase], touchPoints, timestamp }];
    }
    case 'mouse': {
      const { phase, isPressed, clicks, modifiers } = input;
      const button = isPressed || phase !== 'move' ? input.button : 'none';
      return [
        'Input.dispatchMouseEvent',
        {
          type: mouseTypes[phase],
          ...placeOf(input),
          button,
          buttons: isPressed ? { left: 1, right: 2 }[input.button] : 0,
          clickCount: clicks,
          modifiers,
        },
      ];
    }
    case 'wheel': {
      const { deltaX, deltaY } = input;
      return ['Input.dispatchMouseEvent', { type: 'mouseWheel', ...placeOf(input), deltaX, deltaY }];
    }
    case 'key': {
      const { isDown, key, code, keyCode, modifiers, isRepeat, text, command } = input;
      return [
        'Input.dispatchKeyEvent',
        {
          type: isDown ? (text ? 'keyDown' : 'rawKeyDown') : 'keyUp',
          key,
          code,
          windowsVirtualKeyCode: keyCode,
          modifiers,
          autoRepeat: isRepeat,
          text: isDown ? text : '',
          commands: command ? [command] : [],
        },
      ];
    }
    case 'composition': {
      const { text } = input;
      return ['Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length }];
    }
    case 'text':
    case 'paste':
      return ['Input.insertText', { text: input.text }];
  }
}
