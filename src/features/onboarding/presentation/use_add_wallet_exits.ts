import type { CoinType } from '#/core/coins/coin_type';
import { AppRoutes } from '#/core/navigation/app_routes';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useRouter } from '#/toolkit/navigation/use_router';

/** Where the pages that add a wallet lead to. */
export function useAddWalletExits(coin: CoinType) {
  const router = useRouter();
  const route = useRoute();
  const leaveTo = (location: string) => () => {
    // When the app has locked in the meantime, this page is gone and the home screen has to wait.
    if (router.routes.includes(route)) {
      router.go(location);
    }
  };
  return {
    onDone: leaveTo('/'),
    /** The wallet is there, but the app locked before it had anything open that a lock could close. */
    onLocked: leaveTo('/unlock'),
    onBack: () => {
      if (route.canPop) {
        route.close();
      } else {
        router.go(AppRoutes.walletsFor(coin));
      }
    },
  };
}
