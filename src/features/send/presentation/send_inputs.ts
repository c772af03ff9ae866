import { dollarTokenAssetId } from '#/config/deployment';
import { isResolvableAlias, normalizeAlias } from '#/core/address/alias_format';
import type { Asset } from '#/core/assets/asset';
import { CoinType } from '#/core/coins/coin_type';
import { atomicToDecimal } from '#/core/money/atomic_to_decimal';
import { atomicToUsd, usdToAtomic } from '#/core/money/usd_exchange';
import type { AppPreferences } from '#/core/preferences/stored_keys';
import { AppLogger } from '#/core/utils/logger';
import { canonicalBitcoinCashAddress } from '#/core/wallet/bitcoin_cash/canonical_bitcoin_cash_address';
import { AliasMessages } from '#/l10n/alias_messages';
import { SendMessages } from '#/l10n/send_messages';
import type { AliasLookup } from '../domain/alias_lookup';
import type { StagedTransfer } from '../domain/staged_transfer';
import { emptyReview, type FeeSpeed, type SendDenomination } from './send_fields';
import type { SendScope } from './send_scope';
import type { SendState } from './send_state';

export const denominationKey = 'send_amount_denomination_v1';

interface SendInputsParts {
  readonly staged: Pick<StagedTransfer, 'restart'>;
  readonly aliases: AliasLookup;
  readonly preferences: AppPreferences;
}

/** What the user fills in. Whatever changes takes the review away, and the transfer that was built for it. */
export class SendInputs {
  readonly #parts: SendInputsParts;

  constructor(parts: SendInputsParts) {
    this.#parts = parts;
  }

  selectAsset(send: SendScope, asset: Asset): void {
    const input = inKnownUnit(send.state.copyWith({ asset }));
    this.#edit(send, { asset, ...input, sendsAll: false, addressError: null });
  }

  changeAmount(
    send: SendScope,
    amountInput: string,
    amountDenomination: SendDenomination = send.state.amountDenomination,
  ): void {
    this.#edit(send, { amountInput, amountDenomination, sendsAll: false });
  }

  fillMaximum(send: SendScope): void {
    const { amountDenomination, asset, assetUsdPrice, maxSpendableAtomic } = send.state;
    const amountInput =
      amountDenomination === 'fiat' && assetUsdPrice !== null
        ? atomicToUsd(maxSpendableAtomic, assetUsdPrice, asset, 'down')
        : atomicToDecimal(maxSpendableAtomic, asset.decimals);
    this.#edit(send, { amountInput, sendsAll: true });
  }

  denominate(send: SendScope, denomination: SendDenomination): void {
    const { state } = send;
    if (
      denomination === state.amountDenomination ||
      (denomination === 'fiat' && !state.canDenominateInFiat)
    ) {
      return;
    }
    this.#parts.preferences
      .setString(denominationKey, denomination)
      .catch((error) => AppLogger.w(`Send: the unit of the amount was not stored: ${error}`));
    this.#edit(send, { amountInput: amountIn(denomination, state), amountDenomination: denomination });
  }

  changeFeeSpeed(send: SendScope, feeSpeed: FeeSpeed): void {
    if (feeSpeed !== send.state.feeSpeed) {
      this.#edit(send, { feeSpeed });
    }
  }

  async changeDestination(send: SendScope, destination: string): Promise<void> {
    const { aliases } = this.#parts;
    aliases.abandon();
    if (!destination.trimStart().startsWith('@')) {
      const address = canonicalAddress(destination, send.state.coin);
      this.#edit(send, { destination: address, addressError: null, ...noAlias });
      return;
    }
    const alias = normalizeAlias(destination);
    if (!isResolvableAlias(alias)) {
      const message = alias === '' ? SendMessages.aliasEmpty : AliasMessages.malformed;
      this.#edit(send, { destination, addressError: null, ...invalidAlias(message) });
      return;
    }
    const knownAddress = aliases.knownAddress(alias);
    if (knownAddress !== null) {
      this.#edit(send, { destination, addressError: null, ...resolvedAlias(alias, knownAddress) });
      return;
    }
    const aliasMessage = SendMessages.aliasResolving(alias);
    this.#edit(send, { destination, addressError: null, ...noAlias, aliasStatus: 'resolving', aliasMessage });
    const resolution = await aliases.find(alias);
    if (resolution) {
      const { address, found, message } = resolution;
      send.change(found ? resolvedAlias(alias, address) : invalidAlias(message ?? AliasMessages.unknown));
    }
  }

  #edit(send: SendScope, changes: Partial<SendState>): void {
    const { status } = send.state;
    this.#parts.staged.restart();
    const isReviewed = status === 'validating' || status === 'review';
    send.change({
      ...emptyReview,
      failure: null,
      amountError: null,
      ...(isReviewed && { status: 'form' }),
      ...changes,
    });
  }
}

/**
 * Dollars mean nothing for an asset without a price, and must not become as many units of it. Those of the dollar token
 * are its units.
 */
export function inKnownUnit(state: SendState): Partial<SendState> {
  const { amountDenomination, amountInput, asset, canDenominateInFiat } = state;
  if (amountDenomination === 'crypto' || canDenominateInFiat) {
    return {};
  }
  return {
    amountDenomination: 'crypto',
    amountInput: asset.id === dollarTokenAssetId ? amountInput : '',
  };
}

/** The nearest cent can be a little more than there is. */
function amountIn(denomination: SendDenomination, state: SendState): string {
  const { asset, assetUsdPrice: price, maxSpendableAtomic: maximum, parsedAmount: amount } = state;
  if (amount === null || amount <= 0n || price === null) {
    return '';
  }
  if (denomination === 'crypto') {
    return atomicToDecimal(amount, asset.decimals);
  }
  const nearest = atomicToUsd(amount, price, asset, 'nearest');
  const isTooMuch = amount <= maximum && usdToAtomic(nearest, price, asset) > maximum;
  return isTooMuch ? atomicToUsd(amount, price, asset, 'down') : nearest;
}

function canonicalAddress(text: string, coin: CoinType): string {
  return (coin === CoinType.bitcoinCash && canonicalBitcoinCashAddress(text)) || text;
}

type AliasFields = Pick<
  SendState,
  'aliasStatus' | 'aliasMessage' | 'resolvedAliasName' | 'resolvedAliasAddress'
>;

const noAlias: AliasFields = {
  aliasStatus: 'idle',
  aliasMessage: '',
  resolvedAliasName: null,
  resolvedAliasAddress: null,
};

function invalidAlias(aliasMessage: string): AliasFields {
  return { ...noAlias, aliasStatus: 'invalid', aliasMessage };
}

function resolvedAlias(alias: string, address: string): AliasFields {
  const short = address.length > 14 ? `${address.slice(0, 6)}…${address.slice(-4)}` : address;
  return {
    aliasStatus: 'resolved',
    aliasMessage: `@${alias} → ${short}`,
    resolvedAliasName: alias,
    resolvedAliasAddress: address,
  };
}
