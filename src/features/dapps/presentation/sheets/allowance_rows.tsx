import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import type { DappRequester } from '../../frame/dapp_approval_request';
import { waitsForSignature } from '../../tokens/token_call_of';
import type { TokenApproval } from '../../tokens/token_intent';
import { AddressRow } from './address_row';
import { DappNote } from './dapp_note';
import { DappWarning } from './dapp_warning';
import { HeldRow, heldOf } from './held_row';
import { showInvisible } from './show_invisible';
import { TokenAmount } from './token_amount';
import { TokenName } from './token_name';
import { TokenNumberRow } from './token_number_row';

/** What somebody else may take out of the wallet, now or later. */
export interface ShownAllowance {
  readonly spender: string;
  readonly amount: bigint;
  /** Which of a collection it is for: nothing else of that can leave. */
  readonly number?: bigint | null;
  readonly isUnlimited: boolean;
  /** What there is of a token that the app doesn't know, if anybody can tell. */
  readonly held?: bigint | null;
  /** Null for a token that the wallet doesn't know. */
  readonly ticker: string | null;
  readonly tokenId: string | null;
  /** Null as the token's own id. */
  readonly assetId: string | null;
  readonly decimals: number | null;
}

export function shownAllowanceOf(
  { amount, assetId, contract, decimals = null, number, spender, token, unlimited }: TokenApproval,
  holdings?: DappRequester['holdings'],
): ShownAllowance {
  return {
    spender,
    amount,
    number,
    isUnlimited: unlimited,
    held: heldOf(assetId, holdings),
    ticker: token?.ticker ?? null,
    tokenId: contract,
    assetId,
    decimals: token?.decimals ?? decimals,
  };
}

interface AllowanceProps {
  readonly allowance: ShownAllowance;
  readonly viewKey: string;
}

export function AllowanceRows({ allowance, viewKey }: AllowanceProps) {
  const { decimals, held, isUnlimited, number = null, spender, ticker, tokenId } = allowance;
  return (
    <>
      <SendInfoRow label={AccountDappMessages.token}>
        <TokenName ticker={ticker} id={tokenId} />
      </SendInfoRow>
      <TokenNumberRow number={number} />
      <HeldRow held={held} decimals={decimals} ticker={ticker} viewKey={`${viewKey}_held`} />
      <AddressRow label={AccountDappMessages.spender} address={spender} />
      <SendInfoRow label={AccountDappMessages.allowance} isEmphasized viewKey={viewKey}>
        {isUnlimited ? AccountDappMessages.unlimited : <TokenAmount {...allowance} />}
      </SendInfoRow>
    </>
  );
}

type Spender = Pick<DappRequester, 'holdings' | 'host'>;

/**
 * All that the wallet has now is as good as everything, and so is all but a little: a page would else ask for that. More can
 * have come since anybody looked, also where there was nothing.
 */
function coversAll(
  { amount, assetId, held = null, isUnlimited, number = null }: ShownAllowance,
  { holdings }: Spender,
): boolean {
  const all = holdings?.get(assetId ?? '') ?? held;
  return isUnlimited || (number === null && all !== null && amount > 0n && amount >= all - all / 100n);
}

function needsWarning(allowance: ShownAllowance, requester: Spender): boolean {
  return typeof allowance.number === 'bigint' || coversAll(allowance, requester);
}

interface AllowanceWarningProps extends AllowanceProps {
  readonly requester: Spender;
}

/** Stands above the rows, where it is read before anybody approves. */
export function AllowanceWarning({ allowance, requester, viewKey }: AllowanceWarningProps) {
  const token = showInvisible(allowance.ticker ?? AccountDappMessages.unknownToken);
  if (!needsWarning(allowance, requester)) {
    return null;
  }
  return waitsForSignature(allowance.spender) ? (
    <DappNote text={AccountDappMessages.takenByNextYes(token)} viewKey={`${viewKey}_later`} />
  ) : (
    <DappWarning
      kind="note"
      text={
        typeof allowance.number === 'bigint'
          ? AccountDappMessages.mayMoveOne(requester.host)
          : AccountDappMessages.xBrowserEthTxUnlimitedWarning(requester.host, token)
      }
      viewKey={viewKey}
    />
  );
}

interface AllowanceWarningsProps {
  readonly allowances: readonly AllowanceProps[];
  readonly requester: Spender;
}

/** Each token is named once: a page can ask for as many allowances as it likes. */
export function AllowanceWarnings({ allowances, requester }: AllowanceWarningsProps) {
  const named = new Set<string | null>();
  return allowances.map(({ allowance, viewKey }) => {
    const { ticker } = allowance;
    if (named.has(ticker) || !needsWarning(allowance, requester)) {
      return null;
    }
    named.add(ticker);
    return <AllowanceWarning key={viewKey} allowance={allowance} requester={requester} viewKey={viewKey} />;
  });
}
