/*
 * Turns the text of a contact's address field into a state: the address an alias stands for, or
 * the alias an address has. An input first shows at once what the text alone tells; where the coin
 * has aliases and the text can be looked up, a timer then asks the alias service and shows a
 * second state. Emitted states are whole, not merged, so whatever a `Known` leaves out falls back
 * to its empty default.
 */
import { chainCapabilities } from '#/config/chain_capabilities';
import { isResolvableAlias, normalizeAlias } from '#/core/address/alias_format';
import { AliasResolution, type AliasService } from '#/core/aliases/alias_service';
import type { CoinType } from '#/core/coins/coin_type';
import type { Contact } from '#/core/contacts/contact';
import { truncateAddr } from '#/core/contacts/contact_labels';
import { isContactAddress } from '#/core/contacts/is_contact_address';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { AliasMessages } from '#/l10n/alias_messages';
import { ContactsMessages } from '#/l10n/contacts_messages';
import { Cubit } from '#/toolkit/bloc';
import type { Cancel } from '#/toolkit/cancel';
import { startTimer } from '#/toolkit/timers';
import { ContactEditState } from './contact_edit_state';

/** People type on for that long before the chain is asked. */
const pauseMs = 350;

type Known = Partial<ContactEditState>;

/** Follows the address field of a contact: which address an alias stands for, and which alias an address has. */
export class ContactEditCubit extends Cubit<ContactEditState> {
  readonly #aliases: Pick<AliasService, 'resolveAlias' | 'getAliasByAddress'>;
  /**
   * Raised by each `#show`. Cancelling the timer can't take back a request that is already under
   * way, so its answer is compared with this number before it is emitted.
   */
  #latestInput = 0;
  #cancelLookup: Cancel = () => {};

  constructor(aliases: Pick<AliasService, 'resolveAlias' | 'getAliasByAddress'>) {
    super(ContactEditState.initial);
    this.#aliases = aliases;
  }

  onInputChanged(text: string, coin: CoinType, isNameEmpty: boolean): void {
    const input = text.trim();
    const isAddress = isContactAddress(input, coin);
    if (!chainCapabilities[coin.name].aliases) {
      this.#show(isAddress ? found(input) : { input });
    } else if (input.startsWith('@')) {
      const alias = normalizeAlias(input);
      const isAlias = isResolvableAlias(alias);
      // Text that can't be an alias yet gets an empty status and no lookup. Its address stays
      // null, so `saveBlockReason` still holds the contact back.
      this.#show({ input, status: isAlias ? ContactsMessages.resolving : '' });
      if (isAlias) {
        // Has to follow `#show`, which cancels the running timer and raises the number that
        // `#lookUp` remembers. The other way round, the new lookup would cancel itself.
        this.#lookUp(() => this.#resolve(alias), isNameEmpty);
      }
    } else {
      this.#show(isAddress ? { ...found(input), status: ContactsMessages.resolving } : { input });
      if (isAddress) {
        this.#lookUp(() => this.#aliasOf(input), isNameEmpty);
      }
    }
  }

  seedFrom({ address, alias }: Contact): void {
    const known = address ? found(address) : {};
    this.#show(alias ? { status: `@${alias}`, ...known, input: `@${alias}`, resolvedAlias: alias } : known);
  }

  /** Why the contact can't be saved yet. For coins that have aliases. */
  get saveBlockReason(): string | null {
    const { input, resolvedAddress } = this.state;
    return input.startsWith('@') && resolvedAddress === null ? ContactsMessages.stillResolving : null;
  }

  override close(): void {
    this.#cancelLookup();
    super.close();
  }

  /** Answers to earlier inputs don't count any more. */
  #show(known: Known): void {
    this.#cancelLookup();
    this.#latestInput += 1;
    this.emit(ContactEditState.of(known));
  }

  #lookUp(ask: () => Promise<Known>, isNameEmpty: boolean): void {
    const input = this.#latestInput;
    this.#cancelLookup = startTimer(pauseMs, async () => {
      const known = await ask();
      if (input === this.#latestInput) {
        // The name counts as it was when the input came. A filled name, or an answer without an
        // alias, gives null.
        this.emit(
          ContactEditState.of({ ...known, suggestedName: (isNameEmpty && known.resolvedAlias) || null }),
        );
      }
    });
  }

  async #resolve(alias: string): Promise<Known> {
    const input = `@${alias}`;
    const { address, message } = await this.#aliases.resolveAlias(alias).catch((error) => {
      AppLogger.w(`Contacts: an alias could not be looked up (${errorType(error)}).`);
      return AliasResolution.notFound('');
    });
    if (address) {
      return { ...found(address), input, resolvedAlias: alias };
    }
    // Any failure but the service's own "unknown" is shown as a failed lookup. No address is set
    // either way, so saving stays blocked.
    return { input, status: message === AliasMessages.unknown ? message : ContactsMessages.lookupFailed };
  }

  /** The address can be used whether it has an alias or not. */
  async #aliasOf(address: string): Promise<Known> {
    const aliases = await this.#aliases.getAliasByAddress(address).catch((error) => {
      AppLogger.w(`Contacts: the aliases of an address could not be looked up (${errorType(error)}).`);
      return [];
    });
    // The first alias that is resolvable after normalizing wins. The input stays the address; the
    // alias shows in the status.
    const alias = aliases.map(normalizeAlias).find(isResolvableAlias);
    return alias ? { ...found(address), status: `@${alias}`, resolvedAlias: alias } : found(address);
  }
}

function found(address: string): Known {
  return { input: address, status: `✓ ${truncateAddr(address)}`, resolvedAddress: address };
}
