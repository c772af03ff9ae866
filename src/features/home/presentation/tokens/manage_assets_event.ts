/*
 * What the manage-assets bloc reacts to. Three events ask it to load, switch or search; the
 * visibility change is one it sends itself when the service reports a new set.
 */
import { Value } from '#/toolkit/value';

export class ManageAssetsLoadRequested extends Value {}

export class ManageAssetsToggled extends Value<{
  readonly assetId: string;
  /** Whether the home is to show it. */
  readonly enabled: boolean;
}> {}

export class ManageAssetsSearchChanged extends Value<{ readonly query: string }> {}

export class ManageAssetsVisibilityChanged extends Value<{
  readonly enabledAssetIds: ReadonlySet<string>;
}> {}

export type ManageAssetsEvent =
  ManageAssetsLoadRequested | ManageAssetsToggled | ManageAssetsSearchChanged | ManageAssetsVisibilityChanged;
