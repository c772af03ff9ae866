/*
 * Draws the row of five buttons that steer the page and reports their taps. It keeps nothing about
 * the tab itself: the caller says what the page can do now, and a handler that can't work at the
 * moment is left out, which disables its button. Reload and stop share one button, whose label,
 * icon and handler change together with `isLoading`. That can happen under a finger, so each
 * button remembers the label it was pressed with.
 */
import { useRef } from 'react';
import type { Icon } from '#/design_system/icons/create_icon';
import {
  ArrowLeftIcon,
  ArrowRightIcon,
  BookmarkAddIcon,
  BookmarkIcon,
  CloseIcon,
  MoreHorizontalIcon,
  RefreshIcon,
} from '#/design_system/icons/icons';
import { BrowserMessages } from '#/l10n/browser_messages';
import styles from './browser_toolbar.module.css';

export interface BrowserToolbarProps {
  readonly canGoBack: boolean;
  readonly canGoForward: boolean;
  /**
   * Makes the third button stop the page instead of loading it again.
   */
  readonly isLoading: boolean;
  readonly isBookmarked: boolean;
  readonly onBack: () => void;
  readonly onForward: () => void;
  readonly onReload: () => void;
  readonly onStop: () => void;
  readonly onBookmark: () => void;
  readonly onMenu: () => void;
}

export function BrowserToolbar(props: BrowserToolbarProps) {
  const { canGoBack, canGoForward, isLoading, isBookmarked, onBack, onForward } = props;
  return (
    <div className={styles.bar} role="toolbar" data-lower-bar>
      <ToolbarButton
        label={BrowserMessages.back}
        icon={ArrowLeftIcon}
        viewKey="browser_back"
        onTap={canGoBack ? onBack : undefined}
      />
      <ToolbarButton
        label={BrowserMessages.forward}
        icon={ArrowRightIcon}
        viewKey="browser_forward"
        onTap={canGoForward ? onForward : undefined}
      />
      <ToolbarButton
        label={isLoading ? BrowserMessages.stop : BrowserMessages.reload}
        icon={isLoading ? CloseIcon : RefreshIcon}
        viewKey="browser_reload"
        onTap={isLoading ? props.onStop : props.onReload}
      />
      <ToolbarButton
        label={isBookmarked ? BrowserMessages.removeFromDApps : BrowserMessages.saveToDApps}
        icon={isBookmarked ? BookmarkIcon : BookmarkAddIcon}
        isOn={isBookmarked}
        viewKey="browser_bookmark"
        onTap={props.onBookmark}
      />
      <ToolbarButton
        label={BrowserMessages.more}
        icon={MoreHorizontalIcon}
        viewKey="browser_menu"
        onTap={props.onMenu}
      />
    </div>
  );
}

interface ToolbarButtonProps {
  readonly label: string;
  readonly icon: Icon;
  readonly isOn?: boolean;
  readonly viewKey: string;
  /** Left out: the button is disabled. */
  readonly onTap?: () => void;
}

function ToolbarButton({ label, icon: ButtonIcon, isOn = false, viewKey, onTap }: ToolbarButtonProps) {
  /** Who presses "Stop" while the page comes to its end doesn't want to send its form again. */
  const pressed = useRef(label);
  return (
    <button
      type="button"
      className={styles.button}
      disabled={!onTap}
      title={label}
      aria-label={label}
      data-on={isOn}
      data-key={viewKey}
      data-ripple
      onPointerDown={() => {
        // Taken when the finger goes down, as a render before the release can replace both `label`
        // and `onTap`.
        pressed.current = label;
      }}
      onClick={({ detail }) => {
        // A click from the keyboard has a `detail` of 0 and no pointerdown before it, so `pressed`
        // may still hold an older label then.
        const isByPointer = detail > 0;
        // Pressed as "Stop" and released as "Reload", the labels differ and nothing is called; a
        // key press goes through whatever `pressed` holds.
        if (!isByPointer || pressed.current === label) {
          onTap?.();
        }
      }}
    >
      <ButtonIcon size={21} filled={isOn} />
    </button>
  );
}
