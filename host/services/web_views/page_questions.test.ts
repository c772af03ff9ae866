import { expect, test } from 'vitest';
import { PageQuestions } from './page_questions';

test('a late answer to a page that has ended is none to the page in its place', () => {
  const taken: unknown[] = [];
  const ended = new PageQuestions().ask(() => {});
  const questions = new PageQuestions();
  const question = questions.ask((answer) => taken.push(answer));
  questions.answer(ended, 'of the page before');
  questions.answer(question, 'its own');
  expect(taken).toEqual(['its own']);
});
