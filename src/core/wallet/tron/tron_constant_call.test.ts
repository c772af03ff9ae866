import { expect, test } from 'vitest';
import { decodeTronRevertReason, parseConstantCall } from './tron_constant_call';

const word = (value: number) => value.toString(16).padStart(64, '0');
const revertWith = (reason: string) =>
  `08c379a0${word(32)}${word(reason.length)}${Buffer.from(reason).toString('hex').padEnd(256, '0')}`;

test.each([
  [{ result: { result: true }, constant_result: ['05'], energy_used: 7 }, false, null],
  [{ result: { message: '4f4b' } }, true, 'OK'],
  [{ result: { result: true }, transaction: { ret: [{ ret: 'FAILED' }] } }, true, null],
  [{}, true, null],
])('the answer %j', (answer, isReverted, message) => {
  expect(parseConstantCall(answer)).toMatchObject({ isReverted, message });
});

test('a long reason is shortened', () => {
  expect(decodeTronRevertReason(revertWith('a'.repeat(120)))).toBe('a'.repeat(120));
  expect(decodeTronRevertReason(revertWith('a'.repeat(121)))).toBe(`${'a'.repeat(119)}…`);
  expect(decodeTronRevertReason(`08c379a0${word(2 ** 40)}`)).toBeNull();
});
