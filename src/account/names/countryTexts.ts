/** The words of the flag picker. */
import { registerTexts } from '@/shell/text/texts';
import { COUNTRY_WAIT } from './countryCodes';

// The names in braces have to match those that the callers of tr pass, here pais and n. The wait
// has two forms because the word for day changes with the number; the form for one has its 1
// written out.
registerTexts({
  'pais.btn': 'Bandeira do país',
  'pais.btnNone': 'Mostre de onde você é ao lado do seu nome',
  'pais.btnHas': '{pais} · toque para trocar',
  'pais.kicker': 'Seu perfil',
  'pais.title': 'Sua bandeira',
  'pais.desc': 'Aparece ao lado do seu nome no ranking, no online, no chat e no perfil.',
  'pais.search': 'Buscar país',
  'pais.suggest': 'Sugestão',
  'pais.now': 'Agora',
  'pais.all': 'Todos os países',
  'pais.none': 'Sem bandeira',
  'pais.use': 'Usar {pais}',
  'pais.confirm': 'Confirmar: {pais}',
  'pais.saved': 'Pronto! Sua bandeira foi salva.',
  'pais.hidden': 'Pronto! Seu nome está sem bandeira.',
  'pais.bad': 'País inválido.',
  'pais.empty': 'Nenhum país com esse nome.',
  'pais.fail': 'Não deu para salvar agora. Tente de novo.',
  'pais.close': 'Fechar',
  'pais.askTitle': 'De onde você corre?',
  'pais.askDesc': 'Escolha sua bandeira: ela aparece ao lado do seu nome no ranking, no online e no chat.',
  'pais.later': 'Agora não',
  'pais.wait': {
    one: 'Você trocou de país há pouco. Dá para trocar de novo em 1 dia.',
    other: 'Você trocou de país há pouco. Dá para trocar de novo em {n} dias.',
  },
});
// Registered apart because their {days} comes from COUNTRY_WAIT and not from the caller: the
// dialog asks for both texts without any values. The length of the wait is thus not repeated in
// the wording.
registerTexts(
  {
    'pais.rule': 'Dá para trocar de país 1 vez a cada {days} dias. Esconder a bandeira é livre.',
    'pais.confirmHint': 'Toque de novo para confirmar. Depois só dá para trocar de país em {days} dias.',
  },
  COUNTRY_WAIT,
);
