import type { ReactNode } from 'react';
import { shortenAddress, shortenEthAddress } from '#/core/address/shorten_address';
import { SendInfoCard } from '#/design_system/payment/send_info_card';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import { DappMessages } from '#/l10n/dapp_messages';
import type { DappRequester } from '../../frame/dapp_approval_request';
import { DappSheetFrame, type DappSheetHead } from './dapp_sheet_frame';
import { ShortAddress } from './short_address';

export interface DappApprovalViewProps extends DappSheetHead {
  readonly requester: DappRequester;
  /** Rows with what leaves, and who gets it: also low phones show them without scrolling, whatever there is to note. */
  readonly payment?: ReactNode;
  /** Rows above that of the wallet, as in `SendInfoCard`. */
  readonly rows?: ReactNode;
  /** Between the body and the rows. */
  readonly children?: ReactNode;
  /** Below the rows. */
  readonly addition?: ReactNode;
  /** "Ethereum". Web apps of Zano know no other. */
  readonly network?: string;
  readonly approveLabel: string;
  /** False: there is nothing left to say yes to. */
  readonly isApprovable?: boolean;
  readonly denyLabel: string;
  /** The end of that button's key. */
  readonly denyName?: 'deny' | 'reject';
  readonly onAnswer: (isApproved: boolean) => void;
}

/** What a site asks for. The key "companion_spend" gives its buttons "companion_spend_approve" and "companion_spend_deny". */
export function DappApprovalView({
  requester,
  payment,
  rows,
  children,
  addition,
  network,
  approveLabel,
  isApprovable = true,
  denyLabel,
  denyName = 'deny',
  keyPrefix,
  onAnswer,
  ...head
}: DappApprovalViewProps) {
  const { address, host } = requester;
  return (
    <DappSheetFrame
      {...head}
      host={host}
      keyPrefix={keyPrefix}
      buttons={{
        label: approveLabel,
        viewKey: `${keyPrefix}_approve`,
        onPressed: isApprovable ? () => onAnswer(true) : undefined,
        secondaryLabel: denyLabel,
        secondaryKey: `${keyPrefix}_${denyName}`,
        onSecondary: () => onAnswer(false),
      }}
    >
      {payment && <SendInfoCard>{payment}</SendInfoCard>}
      {children}
      <SendInfoCard>
        {rows}
        <SendInfoRow label={DappMessages.wallet}>
          <ShortAddress
            address={address}
            shorten={network === undefined ? shortenAddress : shortenEthAddress}
          />
        </SendInfoRow>
        {network !== undefined && <SendInfoRow label={AccountDappMessages.network}>{network}</SendInfoRow>}
      </SendInfoCard>
      {addition}
    </DappSheetFrame>
  );
}
