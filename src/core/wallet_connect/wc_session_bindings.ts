/*
 * Reads and prunes two stored entries: a JSON object of sessions by topic, and a list of topics.
 * Nothing is cached: `all` parses the stored text at each access, `topicsForWallet` searches the
 * result, and `remove` writes back what is left.
 */
import type { AppPreferences } from '../preferences/stored_keys';
import { isJsonObject, type JsonObject } from '../utils/json_object';
import { AppLogger } from '../utils/logger';

const bindingsKey = 'walletconnect_bindings_v1';
const byLinkKey = 'walletconnect_by_link_v1';

/** Which wallet and address an account of a session belongs to. */
export interface WcAccountBinding {
  readonly walletId: string;
  readonly address: string;
}

type SessionAccounts = Readonly<Record<string, WcAccountBinding>>;

/** What earlier versions remember of sessions with web apps, by each session's topic. */
export class WcSessionBindings {
  readonly #preferences: AppPreferences;

  constructor(preferences: AppPreferences) {
    this.#preferences = preferences;
  }

  /**
   * A single bad binding empties the whole map, because the readers throw and the catch is around
   * them all. A caller can't tell this from having no sessions; the stored text stays as it is.
   */
  get all(): ReadonlyMap<string, SessionAccounts> {
    const text = this.#preferences.getString(bindingsKey);
    try {
      return text === null ? new Map() : readSessions(JSON.parse(text));
    } catch (error) {
      AppLogger.w(`WalletConnect: unreadable session bindings, ignored (${error})`);
      return new Map();
    }
  }

  topicsForWallet(walletId: string): readonly string[] {
    return [...this.all].flatMap(([topic, accounts]) =>
      Object.values(accounts).some((account) => account.walletId === walletId) ? [topic] : [],
    );
  }

  /** All writes begin at once, here and below: after a wait the preferences may be those of another profile. */
  async remove(topic: string): Promise<void> {
    // Reading and beginning to write happen without a wait between them. `forgetWallet` relies on
    // this when it starts several removals at once: the second must read what the first has left.
    // With an `await` in between, both would start from the same map, and the later write would
    // bring back the topic that the other removed.
    const left = new Map(this.all);
    const topics = this.#preferences.getStringList(byLinkKey) ?? [];
    const others = topics.filter((other) => other !== topic);
    // A topic that isn't stored makes both conditions false, and nothing is written. Unreadable
    // bindings read as empty, so they aren't overwritten here either.
    await Promise.all([
      left.delete(topic) && this.#writeSessions(left),
      others.length < topics.length && this.#writeByLink(others),
    ]);
  }

  async clear(): Promise<void> {
    await Promise.all([this.#preferences.remove(bindingsKey), this.#preferences.remove(byLinkKey)]);
  }

  #writeSessions(sessions: ReadonlyMap<string, SessionAccounts>): Promise<void> {
    // With the last session the list of topics goes as well, even if it still names topics that
    // have no bindings.
    return sessions.size === 0
      ? this.clear()
      : this.#preferences.setString(bindingsKey, JSON.stringify(Object.fromEntries(sessions)));
  }

  #writeByLink(topics: readonly string[]): Promise<void> {
    return topics.length === 0
      ? this.#preferences.remove(byLinkKey)
      : this.#preferences.setStringList(byLinkKey, topics);
  }
}

function readSessions(json: unknown): ReadonlyMap<string, SessionAccounts> {
  return new Map(
    Object.entries(objectIn(json)).map(([topic, accounts]) => [
      topic,
      Object.fromEntries(
        Object.entries(objectIn(accounts)).map(([account, binding]) => [account, bindingIn(binding)]),
      ),
    ]),
  );
}

function bindingIn(json: unknown): WcAccountBinding {
  const { address, walletId } = objectIn(json);
  if (typeof address !== 'string' || typeof walletId !== 'string') {
    throw new TypeError('not a binding');
  }
  // Built anew from the two checked fields, so others in the stored JSON are lost at the next
  // write.
  return { walletId, address };
}

function objectIn(json: unknown): JsonObject {
  if (!isJsonObject(json)) {
    throw new TypeError('not an object');
  }
  return json;
}
