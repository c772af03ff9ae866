import { useEffect, useState } from 'react';
import { aliasServiceToken } from '#/core/aliases/alias_service';
import { AppLogger } from '#/core/utils/logger';
import { sl } from '#/toolkit/locator';

/** The short name that the open wallet can be paid by, such as "@alice"; null when it has none. */
export function useAliasHandle(supportsAlias: boolean): string | null {
  const [handle, setHandle] = useState<string | null>(null);
  useEffect(() => {
    if (!supportsAlias) {
      return;
    }
    let isShown = true;
    sl.get(aliasServiceToken)
      .getMyAliases()
      .then(
        ([alias]) => isShown && setHandle(alias === undefined ? null : `@${alias}`),
        (error) => AppLogger.w(`Receive: aliases unavailable: ${error}`),
      );
    return () => {
      isShown = false;
    };
  }, [supportsAlias]);
  return handle;
}
