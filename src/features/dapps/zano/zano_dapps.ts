/*
 * Builds the Zano side of the dapp browser from services that the locator holds. Sites, tabs and
 * the prompter all lean on the same bridge and permission store, so those must be registered
 * before `loadDapps` is called.
 */
import { companionPermissionStoreToken } from '#/core/dapps/dapp_permission_store';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import type { DappChain } from '../frame/dapp_chain';
import { companionPrompterFor } from '../presentation/sheets/zano/companion_prompter_for';
import { companionBridgeToken } from './companion_bridge';
import { CompanionTabBinding } from './companion_tab_binding';

export function loadDapps(): DappChain {
  const { clock } = sl.get(deviceToken);
  const bridge = sl.get(companionBridgeToken);
  const permissions = sl.get(companionPermissionStoreToken);
  return {
    sites: {
      // Read on each call, so a grant that was revoked does not linger in a copy.
      grants: () => permissions.all,
      disconnect: (origin, address) => permissions.revoke(origin, address),
    },
    bindTab: ({ bridgeToken, id }) => new CompanionTabBinding({ bridge, clock, tabId: id, bridgeToken }),
    installPrompter: (router, tabs) => bridge.prompts.install(companionPrompterFor(router, tabs)),
  };
}
