import { type RefObject, useEffect } from 'react';

/** As long as the buttons take no tap. */
const unreadMs = 500;

/** Whoever was writing on a page when its sheet came hasn't read it yet: their keys press no button there. */
export function useUnreadKeys(sheet: RefObject<HTMLElement | null>, isCovered: boolean): void {
  useEffect(() => {
    const element = sheet.current;
    if (isCovered || !element) {
      return;
    }
    const shownAt = performance.now();
    const refuse = (event: KeyboardEvent) => {
      const isUnread = event.repeat || performance.now() - shownAt < unreadMs;
      if (isUnread && (event.key === 'Enter' || event.key === ' ')) {
        event.preventDefault();
      }
    };
    element.addEventListener('keydown', refuse, true);
    return () => element.removeEventListener('keydown', refuse, true);
  }, [sheet, isCovered]);
}
