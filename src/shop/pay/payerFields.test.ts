/*
 * Checks the helpers for payer input as plain functions, without a page: a table of typed texts
 * goes through a validator or a mask, and one faulty field at a time shows which text key is
 * answered.
 */
import { expect, test } from 'vitest';
import { buyerError, cardError, cpfValid, maskCpf, maskPhone } from './payerFields';

test('a CPF needs both of its check digits', () => {
  // The first check digit of the third computes to 10, which counts as 0.
  const typed = ['529.982.247-25', '52998224725', '000.000.006-04', '529.982.247-24', '111.111.111-11', '5299822472'];
  // The third sums to 6 * 2 = 12, and 120 % 11 is 10, hence 0. Eleven equal digits are refused
  // before any sum is made.
  expect(typed.map(cpfValid)).toEqual([true, true, true, false, false, false]);
});

test('numbers take their shape while they are typed', () => {
  expect(['529', '5299', '529982247', '529982247250'].map(maskCpf)).toEqual([
    ...['529', '529.9', '529.982.247', '529.982.247-25'],
  ]);
  // Seven digits still use the short shape; only the eleventh moves the dash.
  expect(['11', '119', '1190000', '1133334444', '11900001111'].map(maskPhone)).toEqual([
    ...['11', '(11) 9', '(11) 9000-0', '(11) 3333-4444', '(11) 90000-1111'],
  ]);
});

test('the first fault of the payer and of the card is named', () => {
  const buyer = { name: 'Ana  Souza', cpf: '529.982.247-25', phone: '', email: 'ana@example.com' };
  const card = { number: '4111 1111 1111 1111', holder: 'ANA', month: '12', year: '29', cvv: '123' };
  expect([buyerError(buyer, false), cardError(card)]).toEqual([null, null]);
  expect(buyerError(buyer, true)).toBe('pay.errPhone');
  // Name and email are both wrong here, and the name is judged first.
  expect(buyerError({ ...buyer, name: ' Ana ', email: 'x' }, false)).toBe('pay.errName');
  expect(buyerError({ ...buyer, email: 'ana@example' }, false)).toBe('pay.errEmail');
  expect(cardError({ ...card, year: '202' })).toBe('pay.errYear');
  expect(cardError({ ...card, month: '13' })).toBe('pay.errMonth');
});
