import { shortenAddress } from '#/core/address/shorten_address';
import { groupThousands } from '#/core/money/group_thousands';
import { DappMessages } from '#/l10n/dapp_messages';
import type { CompanionAmountLine } from '../../zano/companion_requests';
import styles from './amount_value.module.css';
import { DappAmount } from './dapp_amount';

/** All digits of an amount. An asset that the app doesn't know shows its id, since anybody can choose a name. */
export function AmountValue({ amount, ticker, unverifiedId }: CompanionAmountLine) {
  const [whole = '', ...fraction] = amount.split('.');
  return (
    <>
      <DappAmount figure={[groupThousands(whole), ...fraction].join('.')} ticker={ticker || null} />
      {unverifiedId && <UnverifiedId id={unverifiedId} />}
    </>
  );
}

export function UnverifiedId({ id }: { id: string }) {
  return (
    <small className={styles.unverified}>
      {DappMessages.unverifiedAsset} <span className={styles.id}>{shortenAddress(id)}</span>
    </small>
  );
}
