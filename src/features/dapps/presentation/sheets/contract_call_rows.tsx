/*
 * Gives the info rows for a contract call that can't be broken down: one component shows the
 * contract and what is sent along, the other the function's selector and the size of the data.
 * Both return bare rows, so the caller has to supply the card around them.
 */
import type { ReactNode } from 'react';
import { shortenEthAddress } from '#/core/address/shorten_address';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import { AddressRow } from './address_row';
import { ShortAddress } from './short_address';

interface ContractCallRowsProps {
  readonly contract: string;
  /** What goes along with it; false when nothing does. */
  readonly value: ReactNode;
  readonly viewKey: string;
}

/** A call that nobody can read further. */
export function ContractCallRows({ contract, value, viewKey }: ContractCallRowsProps) {
  // Pass false rather than the number 0 for no value: React leaves out false, but would print a 0
  // between the rows.
  return (
    <>
      <AddressRow label={AccountDappMessages.contract} address={contract} />
      {value && (
        <SendInfoRow label={AccountDappMessages.value} isEmphasized viewKey={viewKey}>
          {value}
        </SendInfoRow>
      )}
    </>
  );
}

interface CallDataRowsProps {
  /** Null for data too short to name a function. */
  readonly selector: string | null;
  readonly dataLength: number;
}

export function CallDataRows({ dataLength, selector }: CallDataRowsProps) {
  // The size is told even without a selector, so data too short to name a function still leaves a
  // trace.
  return (
    <>
      {selector !== null && (
        <SendInfoRow label={AccountDappMessages.function}>
          <ShortAddress address={selector} shorten={shortenEthAddress} />
        </SendInfoRow>
      )}
      <SendInfoRow label={AccountDappMessages.data}>
        {AccountDappMessages.xBrowserEthTxDataBytes(dataLength)}
      </SendInfoRow>
    </>
  );
}
