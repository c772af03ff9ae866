/*
 * Serves the SQL functions, working on files, to the parent thread's calls.
 */
import { answerCalls } from '../../children/child_calls';
import { parentThreadPort } from '../../children/thread_port';
import { createSqlFunctions, fileStorage } from './sql_functions';

answerCalls(parentThreadPort(), createSqlFunctions(fileStorage));
