import { useRoute } from '#/toolkit/navigation/use_route';
import { useRouter } from '#/toolkit/navigation/use_router';
import { StepAppBar } from './step_app_bar';

/** Leads back to the page below, where there is one. */
export function BackAppBar() {
  const router = useRouter();
  const { canPop } = useRoute();
  return <StepAppBar onBack={canPop ? () => void router.maybePop() : null} />;
}
