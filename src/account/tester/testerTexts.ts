/** The words of the closed test's card and dialog that change with its state. */
import { registerTexts } from '@/shell/text/texts';
import { TESTER_BONUS } from './testerRules';

// `TesterUi` builds some of these keys from parts: `tester.sub` and `tester.action` each take '',
// 'Listed' or 'Open', so a search for the full key finds no caller, and all three forms must
// exist. The values in braces here, such as `{goal}`, `{n}` and `{tag}`, are passed by the caller
// with each use.
registerTexts({
  'tester.sub': 'Acesso antecipado na Play Store + bônus exclusivo',
  'tester.subListed': 'Você está na lista · aguarde o teste abrir',
  'tester.subOpen': 'O teste abriu! Toque para baixar na Play Store',
  'tester.action': 'Quero',
  'tester.actionListed': '✓',
  'tester.actionOpen': 'Baixar',
  'tester.perkEarly': '<b>Acesso antecipado</b> ao app oficial da Play Store',
  'tester.perkTag': 'Tag {tag} para sempre no seu nome',
  'tester.listed': 'Você está na lista! ✓',
  'tester.makeAccount': '<b>Crie uma conta no jogo</b> para receber o bônus.',
  'tester.step1': '<b>Deixe o e-mail da sua conta Google</b> (o mesmo da Play Store do celular).',
  'tester.step2':
    '<b>Espere o teste abrir.</b> A gente coloca seu e-mail na lista da Play Store; quando abrir, os botões abaixo acendem e chega uma carta no seu Correio.',
  'tester.step2Open': '<b>O teste abriu!</b> Seu e-mail já está liberado.',
  'tester.step3': '<b>Toque em "Virar tester"</b> e aceite com a <b>mesma conta Google</b>.',
  'tester.step4':
    '<b>Baixe na Play Store.</b> Já tem o app do site? Entre na sua conta e desinstale ele antes (seu progresso fica salvo na conta).',
  'tester.and': 'e',
  'tester.optIn': 'Virar tester',
  'tester.store': 'Baixar na Play Store',
  'tester.first': 'Seja um dos primeiros · meta: {goal} testers',
  'tester.joined': { one: '{n} tester já entrou', other: '{n} testers já entraram' },
  'tester.goal': 'meta: {goal}',
  'tester.goalMet': 'meta batida, e ainda cabe mais gente!',
  'tester.badEmail': 'Digite um e-mail válido (o da sua conta Google).',
  'tester.sending': 'Enviando…',
  'tester.fail': 'Não deu para enviar. Tente de novo.',
});
// Registered apart because these texts share the values of `TESTER_BONUS`: `{gold}` is filled from
// there, and callers pass only `{spins}`. A changed amount therefore needs no change to the
// wording. No space stands before `{spins}`, since the inserted part begins with one; adding it
// here would double the gap.
registerTexts(
  {
    'tester.perkGold': '<b>{gold} de ouro{spins}</b> no Correio quando abrir o app da Play Store',
    'tester.step5':
      '<b>Abra o app e entre na sua conta:</b> a tag TESTER, {gold} de ouro{spins} caem no Correio. Deixe o app instalado por 14 dias: é isso que libera o lançamento para todo mundo.',
    'tester.bonus': '<strong>Bônus de tester</strong> · {gold} de ouro{spins} no Correio',
  },
  TESTER_BONUS,
);
