/*
 * Lays out the scanner screen: the preview, the viewfinder, a row with the close and torch
 * buttons, and below it the photo and keyboard choices above the caption. It holds no state; each
 * press goes to a callback and each change comes back through the props. The preview is any node,
 * so a camera picture, an error or a painted background can take its place.
 */
import type { ReactNode } from 'react';
import { BoltIcon, BoltOffIcon, CloseIcon, ImageIcon, KeyboardIcon } from '#/design_system/icons/icons';
import { KitMessages } from '#/l10n/kit_messages';
import { ScannerMessages } from '#/l10n/scanner_messages';
import styles from './scan_view.module.css';
import { Viewfinder } from './viewfinder';

interface ScanViewProps {
  /** Fills the screen behind the viewfinder. */
  readonly preview: ReactNode;
  /**
   * Drawn as the page's heading.
   */
  readonly caption: string;
  /**
   * Comes from outside: a press alone changes neither the icon nor aria-pressed until this does.
   */
  readonly isTorchOn: boolean;
  /** Left out: the camera has no torch. */
  readonly onToggleTorch?: () => void;
  /**
   * Unlike the torch callback, this one and the two below are required, so their buttons can be
   * pressed even when the preview shows an error.
   */
  readonly onClose: () => void;
  readonly onScanPhoto: () => void;
  readonly onEnterAddress: () => void;
}

export function ScanView({
  preview,
  caption,
  isTorchOn,
  onToggleTorch,
  onClose,
  onScanPhoto,
  onEnterAddress,
}: ScanViewProps) {
  // Chosen into a capitalized variable because JSX would take a lowercase name for an HTML
  // element.
  const TorchIcon = isTorchOn ? BoltIcon : BoltOffIcon;
  return (
    <main className={styles.page}>
      {preview}
      <Viewfinder />
      <div className={styles.top}>
        <button
          type="button"
          className={styles.plainButton}
          aria-label={KitMessages.close}
          data-key="scan_close"
          data-ripple
          onClick={onClose}
        >
          <CloseIcon size={32} />
        </button>
        <button
          type="button"
          className={styles.plainButton}
          disabled={!onToggleTorch}
          aria-label={ScannerMessages.torch}
          aria-pressed={isTorchOn}
          data-flips
          data-key="scan_torch"
          data-ripple
          onClick={onToggleTorch}
        >
          <TorchIcon size={32} filled={isTorchOn} />
        </button>
      </div>
      <div className={styles.bottom}>
        <div className={styles.choices}>
          <button
            type="button"
            className={styles.roundButton}
            aria-label={ScannerMessages.scanPhoto}
            data-key="scan_photo"
            data-ripple
            onClick={onScanPhoto}
          >
            <ImageIcon />
          </button>
          <button
            type="button"
            className={styles.roundButton}
            aria-label={ScannerMessages.enterAddress}
            data-key="scan_enter_address"
            data-ripple
            onClick={onEnterAddress}
          >
            <KeyboardIcon />
          </button>
        </div>
        <div className={styles.panel}>
          <div className={styles.handle} />
          <h1 className={styles.caption}>{caption}</h1>
        </div>
      </div>
    </main>
  );
}
