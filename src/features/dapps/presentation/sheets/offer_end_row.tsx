import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { DappMessages } from '#/l10n/dapp_messages';

/** In seconds since 1970. Nobody means a later day. */
const farthestEnd = Date.UTC(2100) / 1000;

interface OfferEndRowProps {
  /** In seconds since 1970. */
  readonly end: number;
  readonly viewKey: string;
}

/** A site can keep an offer that has no end until its price is a bad one. */
export function OfferEndRow({ end, viewKey }: OfferEndRowProps) {
  const format = new Intl.DateTimeFormat('en-US', { dateStyle: 'medium', timeStyle: 'short' });
  return (
    <SendInfoRow label={DappMessages.offerEnds} viewKey={viewKey}>
      {end > farthestEnd ? DappMessages.never : format.format(end * 1000)}
    </SendInfoRow>
  );
}
