import { type ComponentProps, type ReactNode, useRef } from 'react';
import { SendCtaBar } from '#/design_system/payment/send_cta_bar';
import styles from './dapp_sheet_frame.module.css';
import { useUnreadPresses } from './use_unread_presses';

export interface DappSheetHead {
  readonly title: string;
  /** Who asks, and for what. */
  readonly bodyFor: (host: string) => string;
  /** The view's key. */
  readonly keyPrefix: string;
  /** Something lies above it. Who taps that away hasn't read this again yet. */
  readonly isCovered?: boolean;
}

interface DappSheetFrameProps extends DappSheetHead {
  readonly host: string;
  readonly buttons: Omit<ComponentProps<typeof SendCtaBar>, 'backdrop' | 'padding'>;
  readonly children: ReactNode;
}

/** Whose page it is stands above, and the buttons stay in sight below, however much there is to read. */
export function DappSheetFrame({
  title,
  host,
  bodyFor,
  keyPrefix,
  isCovered = false,
  buttons,
  children,
}: DappSheetFrameProps) {
  const sheet = useRef<HTMLDivElement>(null);
  useUnreadPresses(sheet, isCovered);
  const [before, after] = bodyFor(host).split(host);
  return (
    <div ref={sheet} className={styles.sheet} data-key={keyPrefix}>
      <div className={styles.content}>
        <header className={styles.head}>
          <h2 className={styles.title}>{title}</h2>
          <p className={styles.body}>
            {before}
            <strong className={styles.host}>{host}</strong>
            {after}
          </p>
        </header>
        {children}
      </div>
      <SendCtaBar
        {...buttons}
        key={`${isCovered}`}
        backdrop="var(--accent-dark-shade-1)"
        padding={`20px 20px calc(${buttons.secondaryLabel ? 12 : 24}px + var(--safe-bottom, 0px))`}
      />
    </div>
  );
}
