import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { DappMessages } from '#/l10n/dapp_messages';

interface OfferEndRowProps {
  /** In seconds since 1970. What is no date, such as an infinite number, is never. */
  readonly end: number;
  readonly viewKey: string;
}

/** A site can keep an offer that has no end until its price is a bad one. */
export function OfferEndRow({ end, viewKey }: OfferEndRowProps) {
  const date = new Date(end * 1000);
  const format = new Intl.DateTimeFormat('en-US', { dateStyle: 'medium', timeStyle: 'short' });
  return (
    <SendInfoRow label={DappMessages.offerEnds} viewKey={viewKey}>
      {Number.isNaN(date.getTime()) ? DappMessages.never : format.format(date)}
    </SendInfoRow>
  );
}
