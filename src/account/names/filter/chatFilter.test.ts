/*
 * Feeds whole texts to chatBlockReason and checks which of its three answers comes back: the
 * contact reason, the word reason or the empty text. Two tables hold texts to refuse, grouped by
 * disguise, and one list holds talk that must pass. Contact data is looked for first, so a text in
 * the word table must not look like a number or a link as well. The checks filter away what came
 * out right, so a failure prints the texts that did not.
 */
import { expect, test, vi } from 'vitest';
import { BLOCK_REASONS, chatBlockReason } from './chatFilter';

// Hoisted above the imports because contactData.ts reads the setting once, while it loads; set any
// later, corvena.gg would count as a foreign link.
vi.hoisted(() => vi.stubEnv('VITE_OWN_DOMAINS', 'corvena.test, corvena.gg'));

test.each([
  ['plain, with an ending', ['merda', 'seus otarios', 'putinha safada', 'pendejos', 'what a bitch']],
  ['letters of other scripts', ['mеrdа', 'ρυτα', 'ᴍᴇʀᴅᴀ', 'ｍｅｒｄａ']],
  ['digits and symbols', ['m3rd4', 'b0$t@', 'sh1t', 'p|ranha']],
  ['drawn out', ['merdaaaaaaaaaa', 'shiiiiit', 'asssss']],
  ['invisible characters and stacked accents', ['mer\u200Bda', 'b\u00ADosta', 'me\u0301\u0302\u0489rda']],
  ['spaced out', ['m e r d a', 'p.u.t.a', 'vai b-o-s-t-a agora']],
  ['split', ['mer da', 'bab aca', 'pi ro ca', 'bu cet inha', 'buc et']],
  ['glued in camel case', ['JoaoMerda', 'umaPutaVelha']],
  ['inside another word', ['hitlerbr', 'adolfhitler', 'xvideosbr', 'reidoboquete', 'pornobr', 'adolf hit ler']],
  ['followed by digits', ['merda123', 'otario2026']],
  [
    'phrases, also abbreviated',
    ['qnts anos vc tem', 'ond vc mora', 'how old r u', 'me passa teu zap', 'dame tu insta', 'hit me up on insta'],
  ],
  ['scams', ['diamante grátis aqui', 'free gems', 'passa sua senha']],
])('sees a forbidden word: %s', (_, texts) => {
  // An o before a digit counts as a zero, so "otario2026" has five digits, short of the eight in a
  // row that would make it contact data.
  expect(texts.filter((text) => chatBlockReason(text) !== BLOCK_REASONS.word)).toEqual([]);
});

// "um dois três quatro meia 7" scores one for each spelled digit and one for the 7, exactly the
// six that are enough.
test.each([
  ['numbers', ['(11) 9876-5432', '9 8 7 6 5 4 3 2', '98o6-54o2', 'a12b34c56d78e90', 'um dois três quatro meia 7']],
  ['mail and handles', ['fulano@site', 'fulano arroba site', 'fulano [at] site', 'gmail', '@fulano', 'oi (@fulano)']],
  ['links', ['site.com', 'site(ponto)com', 'site ponto com', 'site . com', 'ação.com', 'https://x', 'www . x']],
  ['links beside or around our own', ['corvena.gg e site.com', 'falsocorvena.gg', 'https://corvena.gg.site.ru']],
  ['before a forbidden word', ['merda site.com']],
])('sees contact data: %s', (_, texts) => {
  expect(texts.filter((text) => chatBlockReason(text) !== BLOCK_REASONS.contact)).toEqual([]);
});

test('lets ordinary talk pass', () => {
  const talk = [
    ...[
      undefined,
      42,
      '',
      ' \u200B ',
      'kkkkkkkkkk',
      'gg wp',
      'bora de novo?',
      'fiz 12.345 m',
      'Que corrida. Top demais',
    ],
    ...[
      'cara louco',
      'a cor no carro',
      'jogo no PC',
      'Santos FC',
      'pick a car',
      'vou por no carro',
      'meu computador travou',
      'essa disputa foi boa',
      'sou da Nigéria',
      'cocada',
    ],
    ...[
      'nice pass, sit back',
      'first class assist',
      'the cockpit view',
      'buena carrera, hace calor',
      'qual a senha da sala',
    ],
    // These only look like something else.
    ...`sou da Bolívia, o próximo bolão, vendo um Pajero, my bucket seat, são 300 kw, carro fuçado é bom, por nada,
      vou por no ar, só corro por noite, a little room, the title race, o reboque tem pressa, put a wing on it,
      beat your high score, it'll erase my save, bó que tem vaga, hablamos x videollamada, não precisa xingar,
      o boost acabou, each video, na sistemática`.split(/,\s+/),
    'https://www.corvena.gg/c/abcd?x=1',
  ];
  // The empty text is falsy, so only refused talk stays in the list.
  expect(talk.filter(chatBlockReason)).toEqual([]);
});
