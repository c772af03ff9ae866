import type { ViewSeedBloc } from '#/features/seed_view/presentation/view_seed_bloc';
import { token } from '#/toolkit/locator';

/** Shows the phrase of a decoy, whose wallet id it is asked for with. */
export const decoySeedBlocToken = token<ViewSeedBloc, string>('ViewSeedBloc decoy');
