import { type PointerEvent, type ReactNode, useRef } from 'react';
import type { HapticsController } from '#/core/feedback/haptics_controller';
import { largestMove } from '#/toolkit/navigation/missed_clicks';
import { pressTimes } from '#/toolkit/navigation/press_times';
import { DismissKeyboard } from './dismiss_keyboard';

interface TapHapticsProps {
  readonly haptics: HapticsController;
  readonly children: ReactNode;
}

interface Press {
  readonly x: number;
  readonly y: number;
  readonly startTime: number;
  isTap: boolean;
  isOnBackground: boolean;
}

/** Gives one haptic for each tap on a control; none for a drag, a long press or a tap beside all controls. */
export function TapHaptics({ haptics, children }: TapHapticsProps) {
  const press = useRef<Press | null>(null);

  // The browser makes clicks of the first finger only.
  const onDown = ({ isPrimary, clientX, clientY, timeStamp }: PointerEvent) => {
    if (isPrimary) {
      press.current = { x: clientX, y: clientY, startTime: timeStamp, isTap: false, isOnBackground: false };
    }
  };
  const onUp = ({ isPrimary, clientX, clientY, timeStamp }: PointerEvent) => {
    if (isPrimary && press.current) {
      const { x, y, startTime } = press.current;
      press.current.isTap =
        Math.hypot(clientX - x, clientY - y) <= largestMove && timeStamp - startTime <= pressTimes.hold;
    }
  };
  const onCancel = ({ isPrimary }: PointerEvent) => {
    if (isPrimary) {
      press.current = null;
    }
  };
  const onClick = () => {
    const tap = press.current;
    if (tap?.isTap) {
      tap.isTap = false;
      // Until all handlers of this click ran nobody knows whether a control took it, or gave a haptic of its own.
      setTimeout(() => !tap.isOnBackground && haptics.tap());
    }
  };
  const onBackgroundTap = () => {
    if (press.current) {
      press.current.isOnBackground = true;
    }
  };
  return (
    <div
      role="presentation"
      style={{ display: 'contents' }}
      onPointerDownCapture={onDown}
      onPointerUpCapture={onUp}
      onPointerCancelCapture={onCancel}
      onClickCapture={onClick}
    >
      <DismissKeyboard onTap={onBackgroundTap}>{children}</DismissKeyboard>
    </div>
  );
}
