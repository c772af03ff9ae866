import { type ReactNode, type RefObject, useLayoutEffect, useRef } from 'react';
import { ScreenProtection, type ScreenProtectionState } from '#/core/privacy/screen_protection';
import { KitMessages } from '#/l10n/kit_messages';
import { ViewMessages } from '#/l10n/view_messages';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { ProgressCircle } from './progress_circle';
import styles from './sensitive_screen.module.css';

/**
 * Shows recovery material only while the window is protected, not recorded and in front. Otherwise the content keeps
 * its state but can't be seen, reached or read aloud. Fills its parent.
 */
export function SensitiveScreen({ children }: { children: ReactNode }) {
  const protection = useBloc(
    () => new ScreenProtection(sl.get(deviceToken).lifecycle),
    (protection) => protection.start(),
  );
  const state = useBlocState(protection, (state) => state);
  const content = useRef<HTMLDivElement>(null);
  useFocusReturn(content, state.mayShow);
  return (
    <div className={styles.screen}>
      <div ref={content} className={styles.content} inert={!state.mayShow}>
        {children}
      </div>
      {!state.mayShow && (
        <div className={styles.notice}>
          <Notice state={state} onRetry={() => void protection.protect()} />
        </div>
      )}
    </div>
  );
}

function Notice({ state, onRetry }: { state: ScreenProtectionState; onRetry: () => void }) {
  if (state.hasFailed) {
    return (
      <>
        <p role="alert">{KitMessages.unexpectedError}</p>
        <button
          type="button"
          className="text-button"
          data-key="sensitive_screen_retry"
          data-ripple
          onClick={onRetry}
        >
          {ViewMessages.retry}
        </button>
      </>
    );
  }
  if (state.isExposed) {
    return <p role="alert">{ViewMessages.screenRecorded}</p>;
  }
  return <ProgressCircle />;
}

/** Who turned to another window in the middle of a phrase can go on typing after the return. A new screen is read out. */
function useFocusReturn(content: RefObject<HTMLElement | null>, mayShow: boolean): void {
  const last = useRef<Element | null>(null);
  useLayoutEffect(() => {
    if (!mayShow) {
      last.current = document.activeElement;
      return;
    }
    const target = content.current?.contains(last.current)
      ? last.current
      : content.current?.querySelector('[data-takes-focus]');
    if (target instanceof HTMLElement && document.activeElement?.contains(target)) {
      target.focus({ preventScroll: true });
    }
  }, [content, mayShow]);
}
