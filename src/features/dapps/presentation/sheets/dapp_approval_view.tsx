import { type ReactNode, useRef } from 'react';
import { SendCtaBar } from '#/design_system/payment/send_cta_bar';
import { SendInfoCard } from '#/design_system/payment/send_info_card';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { DappMessages } from '#/l10n/dapp_messages';
import type { DappRequester } from '../../frame/dapp_approval_request';
import styles from './dapp_approval_view.module.css';
import { ShortAddress } from './short_address';
import { useUnreadKeys } from './use_unread_keys';

export interface DappApprovalViewProps {
  readonly title: string;
  readonly requester: DappRequester;
  /** Who asks, and for what. */
  readonly bodyFor: (host: string) => string;
  /** Rows above that of the wallet, as in `SendInfoCard`. */
  readonly rows?: ReactNode;
  /** Between the body and the rows. */
  readonly children?: ReactNode;
  /** Below the rows. */
  readonly addition?: ReactNode;
  readonly approveLabel: string;
  readonly denyLabel: string;
  /** The view's key. "companion_spend" gives the buttons the keys "companion_spend_approve" and "companion_spend_deny". */
  readonly keyPrefix: string;
  /** Something lies above it. Who taps that away hasn't read this again yet. */
  readonly isCovered?: boolean;
  readonly onAnswer: (isApproved: boolean) => void;
}

/** What a site asks for. Both answers stay in sight, however much there is to read. */
export function DappApprovalView({
  title,
  requester,
  bodyFor,
  rows,
  children,
  addition,
  approveLabel,
  denyLabel,
  keyPrefix,
  isCovered = false,
  onAnswer,
}: DappApprovalViewProps) {
  const { address, host } = requester;
  const sheet = useRef<HTMLDivElement>(null);
  useUnreadKeys(sheet, isCovered);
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
        <SendInfoCard>
          {rows}
          <SendInfoRow label={DappMessages.wallet}>
            <ShortAddress address={address} />
          </SendInfoRow>
        </SendInfoCard>
        {addition}
      </div>
      <SendCtaBar
        key={`${isCovered}`}
        label={approveLabel}
        viewKey={`${keyPrefix}_approve`}
        onPressed={() => onAnswer(true)}
        secondaryLabel={denyLabel}
        secondaryKey={`${keyPrefix}_deny`}
        onSecondary={() => onAnswer(false)}
        backdrop="var(--accent-dark-shade-1)"
        padding="20px 20px calc(12px + var(--safe-bottom, 0px))"
      />
    </div>
  );
}
