/*
 * Tests nameFault from both sides: a table of names that must be refused, each with the exact
 * fault expected, and a large product of ordinary first names and surnames that must pass. As
 * nameFault answers with the first fault it meets, each row also shows that no earlier check
 * caught its names.
 */
import { expect, test } from 'vitest';
import { nameFault } from './nameCheck';

test.each([
  ['short', ['ab', '  a  ']],
  ['chars', ['Ana#1', 'ana@x', 'UmNomeCompridoDemais']],
  ['reserved', ['Mod', 'm0d', 'A.D.M', 'supor7e', 'Oficial_RJ', '0ficia1', 'Côrvena 2']],
  ['blocked', ['m3rda', 'xxputaxx', 'Zé Otário', '11987654321', 'site.com']],
])('refuses as %s', (fault, names) => {
  expect(names.map(nameFault)).toEqual(names.map(() => fault));
});

test('ordinary Brazilian names pass, alone and with any surname', () => {
  const first = `Ana Maria João José Pedro Paulo Lucas Luiz Luís Gabriel Rafael Mateus Felipe Gustavo Bruno Caio Davi
    Enzo Heitor Igor Kauã Otávio Thiago Vitor Wesley Yuri Cássio Analu Bia Camila Fernanda Júlia Larissa Letícia
    Márcia Marisa Pâmela Raíssa Vitória Zé Tião Chico Juca Cadu Duda Gui Leo Rô Lu Vi Nando Neguinho`;
  const last = `Silva Santos Souza Costa Cunha Pinto Rocha Rolim Senna Xavier Nunes Dias Cruz Sá Paz Luz Melo Assis
    Matos Picanço Porto Couto Brito Viana Prado BR RJ SP GT 99 2010`;
  const surnames = last.split(/\s+/);
  const names = first.split(/\s+/).flatMap((name) => [`${name}_X`, ...surnames.map((surname) => `${name} ${surname}`)]);
  // Combinations over 16 letters are left out. "Modesto" and "Admir" begin with "mod" and "adm",
  // which are reserved only as whole names.
  const fitting = [...names.filter((name) => name.length <= 16), 'Modesto', 'Admir', 'Donizete', '  Ana   Lúcia '];
  // Keeps the names that got a fault, so a failure lists the offenders.
  expect(fitting.filter(nameFault)).toEqual([]);
});
