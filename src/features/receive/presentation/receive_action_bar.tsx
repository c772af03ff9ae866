import { useEffect, useRef, useState } from 'react';
import { GlassButton } from '#/design_system/controls/glass_button';
import { CheckIcon, CopyIcon, ShareIcon } from '#/design_system/icons/icons';
import { SideBySide } from '#/design_system/layout/side_by_side';
import { ReceiveMessages } from '#/l10n/receive_messages';
import type { Cancel } from '#/toolkit/cancel';
import { startTimer } from '#/toolkit/timers';
import styles from './receive_action_bar.module.css';
import type { ReceiveActions } from './receive_actions';

interface ReceiveActionBarProps {
  readonly address: string;
  /** Is handed out in place of the address, unless it is null. */
  readonly paymentLink: string | null;
  readonly actions: Pick<ReceiveActions, 'copy' | 'share'>;
}

const copiedMs = 1_700;

export function ReceiveActionBar({ address, paymentLink, actions }: ReceiveActionBarProps) {
  const bar = useRef<HTMLDivElement>(null);
  const [isCopied, showCopied] = useCopiedSign();
  const text = paymentLink ?? address;
  const confirmation = paymentLink === null ? ReceiveMessages.addressCopied : ReceiveMessages.linkCopied;
  const copyLabel = paymentLink === null ? ReceiveMessages.copy : ReceiveMessages.copyLink;
  const copy = async (view: Element) => {
    if (await actions.copy(view, text, confirmation)) {
      showCopied();
    }
  };
  return (
    <div ref={bar} className={styles.bar} data-lower-bar>
      <SideBySide>
        <GlassButton
          label={isCopied ? ReceiveMessages.copied : copyLabel}
          icon={isCopied ? <CheckIcon size={20} /> : <CopyIcon size={20} />}
          viewKey="receive_copy"
          onPressed={() => bar.current && void copy(bar.current)}
        />
        <GlassButton
          label={ReceiveMessages.share}
          icon={<ShareIcon size={20} />}
          variant="secondary"
          viewKey="receive_share"
          onPressed={() => bar.current && actions.share(bar.current, text)}
        />
      </SideBySide>
    </div>
  );
}

/** Shows for a moment after the last copy. */
function useCopiedSign(): [isCopied: boolean, show: () => void] {
  const [isCopied, setIsCopied] = useState(false);
  const cancel = useRef<Cancel>(() => {});
  useEffect(() => () => cancel.current(), []);
  return [
    isCopied,
    () => {
      cancel.current();
      cancel.current = startTimer(copiedMs, () => setIsCopied(false));
      setIsCopied(true);
    },
  ];
}
