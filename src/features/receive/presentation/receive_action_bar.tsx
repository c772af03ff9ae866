/*
 * Shows the two buttons that hand out the address or, when there is one, the payment link. Both
 * use the same text, and the labels follow the same test for null, so a button never says "link"
 * while it copies an address.
 */
import { useRef } from 'react';
import { GlassButton } from '#/design_system/controls/glass_button';
import { useCopy } from '#/design_system/controls/use_copy';
import { CheckIcon, CopyIcon, ShareIcon } from '#/design_system/icons/icons';
import { SideBySide } from '#/design_system/layout/side_by_side';
import { ReceiveMessages } from '#/l10n/receive_messages';
import styles from './receive_action_bar.module.css';
import type { ReceiveActions } from './receive_actions';

interface ReceiveActionBarProps {
  readonly address: string;
  /** Is handed out in place of the address, unless it is null. */
  readonly paymentLink: string | null;
  readonly actions: Pick<ReceiveActions, 'confirmCopy' | 'share'>;
}

export function ReceiveActionBar({ address, paymentLink, actions }: ReceiveActionBarProps) {
  // The element that copying and sharing are given as their view. It is null until the bar is
  // mounted, hence the checks in the handlers.
  const bar = useRef<HTMLDivElement>(null);
  const { isCopied, copy } = useCopy();
  const text = paymentLink ?? address;
  const confirmation = paymentLink === null ? ReceiveMessages.addressCopied : ReceiveMessages.linkCopied;
  const copyLabel = paymentLink === null ? ReceiveMessages.copy : ReceiveMessages.copyLink;
  const copyText = async (view: Element) => {
    // The confirmation has to wait for the result: when `copy` reports no success, the user must
    // not feel that the text was copied.
    if (await copy(view, text, confirmation)) {
      actions.confirmCopy();
    }
  };
  return (
    <div ref={bar} className={styles.bar} data-lower-bar>
      <SideBySide>
        <GlassButton
          label={isCopied ? ReceiveMessages.copied : copyLabel}
          icon={isCopied ? <CheckIcon size={20} /> : <CopyIcon size={20} />}
          viewKey="receive_copy"
          onPressed={() => bar.current && void copyText(bar.current)}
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
