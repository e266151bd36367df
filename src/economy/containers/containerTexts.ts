/** The words of the containers room: its cards, its sheets, its videos and the opening. */
import { twoDigits } from '@/base/maths';
import { registerTexts } from '@/shell/text/texts';
import { VALID_RUN } from './containerRecords';

// The texts are registered when the module is loaded, so whoever shows one needs this module
// imported first. The names in braces are a contract with the callers: a placeholder renamed here
// must be renamed in each call that fills it. Some texts are filled with others. `cx.has` and
// `cx.more` take a finished phrase such as "40 de ouro", while `cx.speed` and `cx.goldLack` hold
// "de ouro" themselves and take the bare number. An entry with `one` and `other` has a form for
// each count; `cx.orItem1` and `cx.orItemN` are separate keys that the card chooses between.
registerTexts({
  'cx.rule': 'Todo container abre de graça esperando o tempo. Diamante nunca abre container.',
  'cx.signIn': 'Entrar para ganhar containers',
  'cx.errNet': 'Sem conexão. Tente de novo.',
  'cx.errAct': 'Não deu certo. Tente de novo.',
  'cx.baysAria': 'Vagas de containers',
  'cx.baysAria1': 'Vagas de containers: 1 pronto para abrir',
  'cx.baysAriaN': 'Vagas de containers: {count} prontos para abrir',

  'cx.freeBay': 'Vaga livre',
  'cx.next': 'Próximo: {name} na {run}ª corrida válida de hoje.',
  'cx.nextLeft': {
    one: 'Próximo: {name} na {run}ª corrida válida de hoje (falta {n}).',
    other: 'Próximo: {name} na {run}ª corrida válida de hoje (faltam {n}).',
  },
  'cx.containerLow': 'container',
  'cx.doneToday': 'Os containers de hoje já caíram. Amanhã tem mais.',

  'cx.fromPass': 'do Passe',
  'cx.has': 'Vem: {v}',
  'cx.goldAmt': '{v} de ouro',
  'cx.more': 'mais {v}',
  'cx.orItem1': 'ou 1 item à sua escolha (1 opção)',
  'cx.orItemN': 'ou 1 item à sua escolha ({count} opções)',
  'cx.take': 'Pegar:',
  'cx.readyOpen': 'Pronto para abrir',
  'cx.openTake': 'Abrir e pegar',
  'cx.open': 'Abrir',
  'cx.opensIn': 'Abre em {time}',
  'cx.selfOpen': 'Abre sozinho em {time}, de graça',
  'cx.start': 'Começar a abrir',
  'cx.busy': 'Já tem um container abrindo',
  'cx.speed': 'Adiantar com {v} de ouro',
  'cx.goldLack': 'Faltam {v} de ouro',
  'cx.readyT': 'Container pronto',
  'cx.tapOpen': 'toque em Abrir',

  'cx.passL': 'Guardados do ',
  'cx.pass': 'Passe',
  'cx.passSaved': 'Guardados do Passe',
  'cx.passNote':
    'Containers ganhos no Passe. Não ocupam as vagas das corridas e abrem do mesmo jeito: de graça, esperando o tempo.',
  'cx.whenWhat': 'Quando cai e o que vem',
  'cx.seeOdds': 'Ver chances',
  'cx.odds': 'Chances',
  'cx.close': 'Fechar',
  'cx.loading': 'Carregando...',
  'cx.loadingOdds': 'Carregando as chances...',
  'cx.validRun': 'Corrida válida: {dist} m ou mais.',
  'cx.newOdds':
    'Corrida válida: {dist} m ou mais. Nada é sorteado: a agenda e o conteúdo são os mesmos para todo mundo. Vaga cheia, o container espera e entra na próxima corrida válida.',
  'cx.oldOdds':
    'Chance de cair no fim de uma corrida válida ({dist} m ou mais): cerca de {pct}%. A primeira corrida válida do dia garante um, e depois de {pity} corridas válidas sem container o próximo é garantido. No máximo {max} por dia e {slots} vagas: cheio, não cai mais nada até você abrir algum.',
  'cx.when': 'Cai {when}. Abre sozinho em {time}, de graça.',
  'cx.selfOpenDot': 'Abre sozinho em {time}, de graça.',
  'cx.itemsTrunk': 'O item vai para o porta-malas e você escolhe em qual carro instalar. Ele vale só nesse carro.',
  'cx.itemsAll': 'Os itens servem para todos os carros da conta.',
  'cx.oldItems': 'Os itens servem para todos os carros da conta. O sorteio do que sai acontece só na hora de abrir.',

  'cx.opening': 'Abrindo {name}',
  'cx.continue': 'Continuar',
  'cx.fixedNote': 'Conteúdo fixo, escolhido por você',
  'cx.dropChance': 'chance de cair',
  'cx.capped': 'Limite diário de ouro dos containers atingido: o resto do ouro não entrou.',
  'cx.prizeGold': '+{v} <em>de ouro</em>',
  'cx.prizeGoldSub': 'Para gastar na loja e na garagem',
  'cx.dupe': 'Você já tinha {name}, então virou ouro',
  'cx.theItem': 'o item',
  'cx.newItem': 'Item novo',
  'cx.newItemSub': 'Novo na sua conta, serve para todos os carros',
  'cx.newItemTrunk': 'Foi para o porta-malas: escolha em qual carro instalar',

  'cx.ad.oneAtATime': 'Um de cada vez. Espere o outro terminar.',
  'cx.ad.oneAtATimeGold': 'Um de cada vez. Espere o outro terminar ou adiante com ouro.',
  'cx.ad.legacy': 'Ver anúncio para adiantar',
  'cx.ad.today': '{v} hoje',
  'cx.ad.openNow': 'Abrir agora',
  'cx.ad.limit': 'Limite de hoje usado ({day})',
  'cx.ad.openNowAd': 'Abrir agora com anúncio',
  'cx.ad.noAds': 'Sem anúncios',
  'cx.ad.optional': 'Vídeo opcional',
  'cx.ad.cant': 'Não deu para abrir agora.',
  'cx.ad.dismissed': 'Fechou antes do fim: o container só abre com o vídeo inteiro.',
  'cx.ad.pending': 'Vídeo visto! O Google ainda está confirmando. Toque de novo em alguns segundos.',
  'cx.ad.noVideo': 'Sem vídeo disponível agora. Tente de novo em alguns minutos.',
});

// Registered apart from the others because its placeholder is a constant: VALID_RUN fills {km},
// and the text reads "(1 km ou mais)". The cards can therefore ask for it without values. The
// field in VALID_RUN and the placeholder must keep the same name.
registerTexts({ 'cx.dropOld': 'Containers caem no fim das corridas boas ({km} km ou mais).' }, VALID_RUN);

/** "1 h 02 min" or "1:00", rounded up: at zero the container is ready. */
export function containerTimeText(ms: number): string {
  // Rounding up comes before the split into minutes and seconds, so "0:00" appears only when
  // nothing is left: 1 ms still reads "0:01". A wait that is overdue has a negative `ms` and is
  // held at zero.
  const seconds = Math.max(0, Math.ceil(ms / 1000));
  // The seconds are whole by now, so a carry comes out right. 3,599,999 ms become 3600 s and then
  // 60 minutes, which reads "1 h 00 min" and not "59:60".
  const minutes = Math.floor(seconds / 60);
  // Below an hour the seconds are shown; from 60 minutes on they are left out. 3,725,000 ms are 62
  // minutes and 5 seconds, and read "1 h 02 min".
  if (minutes < 60) return `${minutes}:${twoDigits(seconds % 60)}`;
  return `${Math.floor(minutes / 60)} h ${twoDigits(minutes % 60)} min`;
}
