import { useEffect } from 'react';
import { companionBridgeToken } from '#/features/dapps/domain/companion_bridge';
import { companionPrompterFor } from '#/features/dapps/presentation/companion_prompter_for';
import { sl } from '#/toolkit/locator';
import { useRouter } from '#/toolkit/navigation/use_router';
import type { BrowserTabsCubit } from '../../domain/browser_tabs_cubit';

/** While the component is there, people are asked above it what pages want of the wallet. */
export function useDappPrompts(tabs: BrowserTabsCubit): void {
  const router = useRouter();
  useEffect(() => {
    const shownTabs = {
      isShown: (tabId: string) => tabs.state.activeId === tabId,
      addListener: (onChange: () => void) => tabs.addListener(onChange),
    };
    return sl.get(companionBridgeToken).prompts.install(companionPrompterFor(router, shownTabs));
  }, [router, tabs]);
}
