import { type RefObject, useEffect } from 'react';
import { useUnreadTaps } from '#/design_system/payment/use_unread_taps';
import { pressTimes } from '#/toolkit/navigation/press_times';

/**
 * Whoever was writing or tapping on a page when its sheet came hasn't read it yet: their keys press no button there, nor do
 * the taps that go on. A page can have people tap as fast as they can, wherever it likes, and then ask for their money.
 */
export function useUnreadPresses(sheet: RefObject<HTMLElement | null>, isCovered: boolean): void {
  useUnreadTaps(sheet, Number.POSITIVE_INFINITY, isCovered);
  useEffect(() => {
    const element = sheet.current;
    if (isCovered || !element) {
      return;
    }
    const shownAt = performance.now();
    const refuseKey = (event: KeyboardEvent) => {
      const isUnread = event.repeat || event.timeStamp - shownAt < pressTimes.unread;
      if (isUnread && (event.key === 'Enter' || event.key === ' ')) {
        event.preventDefault();
      }
    };
    element.addEventListener('keydown', refuseKey, { capture: true });
    return () => element.removeEventListener('keydown', refuseKey, { capture: true });
  }, [sheet, isCovered]);
}
