/*
 * Registers the practice engine with `chosenEngine` under 'zcash' and exports the result.
 */
import { chosenEngine } from '../chosen_engine';
import { createPracticeEngine } from './practice_engine';

export const createZcashEngine = chosenEngine('zcash', createPracticeEngine);
