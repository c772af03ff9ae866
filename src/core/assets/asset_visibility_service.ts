import { startingWith } from '#/toolkit/starting_with';
import { BroadcastStream, type Stream } from '#/toolkit/stream';
import type { AppPreferences } from '../preferences/stored_keys';
import type { ProfileBound } from '../profile_bound/profile_bound';
import { boundServiceToken } from '../profile_bound/profile_manifest';
import { AppLogger } from '../utils/logger';
import { VerifiedAssets } from './verified_assets';

const enabledKey = 'enabled_asset_ids';
const disabledKey = 'disabled_asset_ids';

const { tdUsd, zano, ethereum, tron, solana, usdtOnTron, usdcOnSolana, usdtOnSolana } = VerifiedAssets;
const alwaysOnIds: readonly string[] = [zano, tdUsd, ethereum, tron, solana].map(({ id }) => id);
/** Shown unless the user hid them. */
const defaultOnIds: readonly string[] = [usdtOnTron, usdcOnSolana, usdtOnSolana].map(({ id }) => id);
const firstRunIds: readonly string[] = [tdUsd, zano].map(({ id }) => id);

/** Which assets the wallets of a profile show. Both sets hold asset ids; one that is in neither is hidden. */
export class AssetVisibilityService implements ProfileBound {
  readonly #preferences: AppPreferences;
  readonly #changes = new BroadcastStream<ReadonlySet<string>>();
  #enabled = new Set<string>();
  /** Hidden by the user: no incoming funds bring them back. */
  #disabled = new Set<string>();

  constructor(preferences: AppPreferences) {
    this.#preferences = preferences;
    this.#load();
  }

  static isAlwaysOn(id: string): boolean {
    return alwaysOnIds.includes(id);
  }

  /** Whether it shows while the user has decided nothing. */
  static isOnByDefault(id: string): boolean {
    return alwaysOnIds.includes(id) || defaultOnIds.includes(id);
  }

  async resetForProfile(): Promise<void> {
    this.#load();
    this.#changes.emit(this.enabled);
  }

  get enabled(): ReadonlySet<string> {
    return new Set(this.#enabled);
  }

  get disabled(): ReadonlySet<string> {
    return new Set(this.#disabled);
  }

  /** The enabled set now, then after every change. */
  watchEnabled(): Stream<ReadonlySet<string>> {
    return startingWith(() => this.enabled, this.#changes);
  }

  setEnabled(id: string, isEnabled: boolean): Promise<void> {
    return this.decide([[id, isEnabled]]);
  }

  /** Whether each of these assets shows. Null: as if the user had never decided about it. */
  async decide(choices: ReadonlyArray<readonly [id: string, isEnabled: boolean | null]>): Promise<void> {
    let isChanged = false;
    for (const [id, isEnabled] of choices.filter(([id]) => !AssetVisibilityService.isAlwaysOn(id))) {
      const isOn = isEnabled ?? defaultOnIds.includes(id);
      const isHidden = isEnabled === false;
      isChanged ||= this.#enabled.has(id) !== isOn || this.#disabled.has(id) !== isHidden;
      setMember(this.#enabled, id, isOn);
      setMember(this.#disabled, id, isHidden);
    }
    if (isChanged) {
      await this.#publish();
    }
  }

  /** Shows the assets that hold funds, unless the user hid them. */
  async reconcileWithBalances(ids: readonly string[]): Promise<void> {
    const added = ids.filter((id) => !this.#disabled.has(id) && !this.#enabled.has(id));
    if (added.length > 0) {
      this.#enabled = new Set([...this.#enabled, ...added]);
      await this.#publish();
    }
  }

  #load(): void {
    const enabled = this.#preferences.getStringList(enabledKey);
    const disabled = this.#preferences.getStringList(disabledKey) ?? [];
    if (!enabled) {
      void this.#storeFirstRun(disabled);
    }
    this.#disabled = new Set(disabled.filter((id) => !alwaysOnIds.includes(id)));
    const shownByDefault = defaultOnIds.filter((id) => !this.#disabled.has(id));
    this.#enabled = new Set([...(enabled ?? firstRunIds), ...alwaysOnIds, ...shownByDefault]);
  }

  async #storeFirstRun(disabled: readonly string[]): Promise<void> {
    try {
      await this.#store(firstRunIds, disabled);
    } catch (error) {
      AppLogger.w(`AssetVisibilityService: could not store the first selection: ${error}`);
    }
  }

  async #publish(): Promise<void> {
    await this.#store([...this.#enabled], [...this.#disabled]);
    this.#changes.emit(this.enabled);
  }

  /** Both writes begin at once: after a wait the preferences may be those of another profile. */
  async #store(enabled: readonly string[], disabled: readonly string[]): Promise<void> {
    await Promise.all([
      this.#preferences.setStringList(enabledKey, enabled),
      this.#preferences.setStringList(disabledKey, disabled),
    ]);
  }
}

function setMember(ids: Set<string>, id: string, isMember: boolean): void {
  if (isMember) {
    ids.add(id);
  } else {
    ids.delete(id);
  }
}

export const assetVisibilityServiceToken =
  boundServiceToken<AssetVisibilityService>('AssetVisibilityService');
