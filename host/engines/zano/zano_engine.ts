/*
 * Gives the Zano engine: the practice one, unless a setting names another.
 */
import { chosenEngine } from '../chosen_engine';
import { createPracticeEngine } from './practice_engine';

export const createZanoEngine = chosenEngine('zano', createPracticeEngine);
