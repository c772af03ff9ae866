import { chosenEngine } from '../chosen_engine';
import { createPracticeEngine } from './practice_engine';

export const createZcashEngine = chosenEngine('RIVEVIR_ZCASH_ENGINE', createPracticeEngine);
