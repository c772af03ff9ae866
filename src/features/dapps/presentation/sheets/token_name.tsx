import { shortenEthAddress } from '#/core/address/shorten_address';
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import { SecondLine } from './second_line';
import { ShortAddress } from './short_address';
import { showInvisible } from './show_invisible';

interface TokenNameProps {
  /** Null for a token that the wallet doesn't know: anybody can choose a name. */
  readonly ticker: string | null;
  /** Its contract or mint; null when that isn't known either. */
  readonly id: string | null;
}

export function TokenName({ id, ticker }: TokenNameProps) {
  if (ticker !== null) {
    return <bdi>{showInvisible(ticker)}</bdi>;
  }
  return (
    <>
      {AccountDappMessages.unknownToken}
      {id !== null && (
        <SecondLine>
          <ShortAddress address={id} shorten={shortenEthAddress} />
        </SecondLine>
      )}
    </>
  );
}
