/*
 * Holds the state of the add-token sheet: the address in the field, whether it is being looked up,
 * and the token or error that came of it. Input goes through `#change`, and a lookup ends through
 * `#end`, with `#judge` turning the network's answer into an asset or a refusal. Adding takes the
 * token from the state, so a successful lookup has to come first. While a lookup runs, input and
 * further lookups are ignored, which keeps address and result together.
 */
import { addUserToken, type TokenShelf } from '#/core/assets/add_user_token';
import { Asset } from '#/core/assets/asset';
import type { ContractTokenSpec } from '#/core/assets/contract_token_spec';
import { sanitizeTokenText } from '#/core/assets/sanitize_token_text';
import type { UserTokenStore } from '#/core/assets/user_token_store';
import type { SessionEngineOps } from '#/core/session/session_engine_ops';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import type { TokenContractInfo } from '#/core/wallet/token_contract_info';
import { AddTokenMessages } from '#/l10n/add_token_messages';
import { KitMessages } from '#/l10n/kit_messages';
import { Cubit } from '#/toolkit/bloc';
import { Value } from '#/toolkit/value';
import { addTokenTexts } from './add_token_texts';

/**
 * Handed whole to `addUserToken`, so it has to be a full `TokenShelf` besides offering what the
 * cubit uses itself.
 */
interface AddTokenParts extends TokenShelf {
  readonly engine: Pick<SessionEngineOps, 'tokenDirectory'>;
  readonly userTokens: Pick<UserTokenStore, 'add' | 'contains'>;
}

export class AddTokenState extends Value<{
  /** What the field holds. */
  readonly address: string;
  /** The network is being asked about it. */
  readonly isChecking: boolean;
  /** Why it can't be added. */
  readonly error: string | null;
  /** What it turned out to be. */
  readonly token: Asset | null;
}> {
  static readonly initial = new AddTokenState({ address: '', isChecking: false, error: null, token: null });
}

/** Looks up a token by its address, for the user to add it. */
export class AddTokenCubit extends Cubit<AddTokenState> {
  readonly #spec: ContractTokenSpec;
  readonly #parts: AddTokenParts;

  constructor(spec: ContractTokenSpec, parts: AddTokenParts) {
    super(AddTokenState.initial);
    this.#spec = spec;
    this.#parts = parts;
  }

  type(address: string): void {
    this.#change({ address, error: null, token: null });
  }

  /** An error stays until something is typed or looked up. */
  paste(address: string): void {
    if (address !== this.state.address) {
      this.#change({ address, token: null });
    }
  }

  async lookUp(): Promise<void> {
    const directory = this.#parts.engine.tokenDirectory;
    // At most one lookup runs at a time. Without a directory there is nobody to ask, and the state
    // stays as it is.
    if (!directory || this.state.isChecking) {
      return;
    }
    // Only this copy is trimmed; the state keeps the text as it was entered.
    const address = this.state.address.trim();
    // Comes before `isChecking` is set, so a listed token costs no request.
    if (this.#isListed(address)) {
      this.#end({ error: AddTokenMessages.addTokenAlreadyListed });
      return;
    }
    this.emit(this.state.copyWith({ isChecking: true, error: null, token: null }));
    // `#judge` is inside the `try` too: if anything here throws, `#end` still resets `isChecking`.
    // Were it left true, the cubit would ignore all further input.
    try {
      this.#end(this.#judge(address, await directory.describeTokenContract(address)));
    } catch (error) {
      AppLogger.i(`Add token: the network did not say what it is (${errorType(error)}).`);
      this.#end({ error: addTokenTexts(this.#spec).unreachable });
    }
  }

  /** Whether the token is among the user's now. */
  async add(): Promise<boolean> {
    const { token } = this.state;
    if (!token) {
      return false;
    }
    try {
      await addUserToken(this.#parts, token);
      return true;
    } catch (error) {
      AppLogger.e('Add token: it could not be stored.', error);
      // The token is kept, so the user can try again without another lookup.
      this.emit(this.state.copyWith({ error: KitMessages.unexpectedError }));
      return false;
    }
  }

  /** What would be added is always what the field says. */
  #change(input: Partial<AddTokenState>): void {
    if (!this.state.isChecking) {
      this.emit(this.state.copyWith(input));
    }
  }

  #end(result: { readonly token: Asset } | { readonly error: string }): void {
    // The result is spread last and overrides one of the two nulls. A finished lookup therefore
    // leaves a token or an error, never both.
    this.emit(this.state.copyWith({ isChecking: false, error: null, token: null, ...result }));
  }

  #isListed(address: string): boolean {
    // Ids are compared, not addresses, so two spellings with the same id count as one token.
    const id = this.#spec.assetIdFor(address);
    return this.#parts.userTokens.contains(id) || this.#spec.builtInTokens.some((token) => token.id === id);
  }

  #judge(address: string, info: TokenContractInfo): { readonly token: Asset } | { readonly error: string } {
    // The two functions are taken off the spec and called bare, so they must not rely on `this`.
    const { chain, network, assetIdFor, normalize } = this.#spec;
    const { notThere, notUsable } = addTokenTexts(this.#spec);
    const ticker = sanitizeTokenText(info.symbol);
    if (!info.isToken) {
      return { error: notThere };
    }
    // Only null decimals are refused; a token with 0 decimals passes.
    if (ticker === '' || info.decimals === null) {
      return { error: notUsable };
    }
    // `||` rather than `??`, because a name that sanitizes to an empty text must give way to the
    // ticker as well.
    const name = sanitizeTokenText(info.name) || ticker;
    const { decimals } = info;
    return {
      token: new Asset({
        id: assetIdFor(address),
        ticker,
        name,
        decimals,
        chain,
        network,
        contract: normalize(address),
      }),
    };
  }
}
