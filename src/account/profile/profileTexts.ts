/** The words of a player's profile. */
import { registerTexts, tr } from '@/shell/text/texts';

// Some texts have a form that code relies on. 'pf.months' must keep twelve names from January to
// December, parted by commas without blanks, because `monthText` splits it and picks by position.
// 'pf.medalPrize' begins with its own comma, which lets it stand for {prize} right before the full
// stop of the two 'pf.medalLeft' texts. 'pf.marketBusy' contains markup and so has to be shown as
// HTML, not as plain text. 'pf.forSale' holds a singular and a plural form under one key.
registerTexts({
  'pf.loading': 'Carregando…',
  'pf.openFail': 'Não deu para abrir o perfil.',
  'pf.kicker': 'Perfil do piloto',
  'pf.kickerSelf': 'Como os outros te veem',
  'pf.kickerGuest': 'Piloto convidado',
  'pf.noCar': 'Sem carro no perfil ainda',
  'pf.since': 'Na pista desde {date}',
  'pf.months': 'jan,fev,mar,abr,mai,jun,jul,ago,set,out,nov,dez',
  'pf.where.free': 'na Pista livre agora',
  'pf.where.race': 'correndo agora',
  'pf.where.queue': 'procurando corrida',
  'pf.where.menu': 'com o jogo aberto',
  'pf.where.off': 'offline',

  'pf.kmTotal': 'Rodados no total',
  'pf.record': 'Recorde',
  'pf.win1': 'Vitória online',
  'pf.winN': 'Vitórias online',
  'pf.races': 'Corridas',
  'pf.chase': 'Perseguição',
  'pf.free': 'Pista livre',
  'pf.gift': 'Dar um presente',
  'pf.party': 'Convidar para o grupo',
  'pf.private': 'Este piloto preferiu não aparecer no ranking: recordes e vitórias ficam só com ele.',
  'pf.lv': 'Nível {n}',
  'pf.lvSelf': 'Nível {n} · ver a escada',
  'pf.rkAria': 'Ranqueada: {label}, {pr} PR',
  'pf.rkLine': 'Ranqueada · {pr} PR',

  'pf.medalTitle': 'Medalhas de km',
  'pf.million': '{n} mi',
  'pf.thousand': '{n} mil',
  'pf.maxAvg': 'Maior média numa corrida',
  'pf.maxNear': 'Mais raspões numa corrida',
  'pf.esc': 'Fugas da polícia',
  'pf.topCar': 'Carro mais usado · {n} corridas',
  'pf.ach': 'Conquistas',
  'pf.achOf': '{a} de {b}',
  'pf.achLine': '{a} de {b} conquistas',
  'pf.medalOn': 'Medalha de {km} km, conquistada',
  'pf.medalOff': 'Medalha de {km} km, ainda não conquistada',
  'pf.medalLeft1': 'Falta {n} km para a medalha de {km} km{prize}.',
  'pf.medalLeftN': 'Faltam {n} km para a medalha de {km} km{prize}.',
  'pf.medalPrize': ', que vale {gold} de ouro',
  'pf.medalAll': 'Você tem todas as medalhas de km.',

  'pf.like1': 'curtida',
  'pf.likeN': 'curtidas',
  'pf.likeZero': 'Nenhuma curtida ainda',
  'pf.liked': 'Curtido',
  'pf.likeBtn': 'Curtir',
  'pf.likedAria': 'Você curtiu hoje · {n} curtidas',
  'pf.likeAria': 'Curtir o perfil · {n} curtidas',
  'pf.likedToday': 'Você já curtiu hoje. Amanhã dá para curtir de novo.',
  'pf.likeFail': 'Não deu para curtir agora. Tente de novo.',

  'pf.friends': 'Vocês são amigos',
  'pf.sent': 'Pedido enviado',
  'pf.accept': 'Aceitar amizade',
  'pf.add': 'Adicionar amigo',
  'pf.fail': 'Não deu certo.',
  'pf.market': 'Ver no Mercado',
  'pf.marketBusy': '<strong>Mercado</strong> · saia da partida para ver os anúncios',
  'pf.forSale': { one: '{n} carro à venda', other: '{n} carros à venda' },
  'pf.report': 'Denunciar',
  'pf.selfNote':
    'É assim que os outros pilotos veem você. O carro é o último que você usou na garagem; as tags você escolhe em ' +
    'Conta → Tags e emblemas.',
  'rpl.btn': 'Meus replays',
  'rpl.btnDesc': 'Partidas salvas da Ranqueada e dos duelos',
});

/** "out/2026" */
export function monthText(timeMs: number): string {
  // Month and year are both read in UTC, so every device shows the same text for the same moment.
  // Half past midnight UTC on 1 October 2026 is "out/2026" even where the local clock still says
  // September.
  const date = new Date(timeMs);
  // `getUTCMonth` counts from 0, as the split list does: October is 9, and entry 9 is "out".
  return `${tr('pf.months').split(',')[date.getUTCMonth()]}/${date.getUTCFullYear()}`;
}
