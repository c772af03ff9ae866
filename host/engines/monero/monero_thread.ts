import { answerCalls } from '../../children/child_calls';
import { parentThreadPort } from '../../children/thread_port';
import { createThreadFunctions } from './thread_functions';

const port = parentThreadPort();
answerCalls(
  port,
  createThreadFunctions((news) => port.post(['known', news])),
);
