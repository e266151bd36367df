/** The words of the hub's tabs: the ranking, the prizes, the player's duels, and the rules. */
import { TIER_FROM } from '@/account/ranking/rankTiers';
import { registerTexts } from '@/shell/text/texts';
import { CRASH_LEAD, DUEL_POINTS, ELIGIBLE, FREE_DROPS } from '../duel/duelPromises';

// Placeholders in this group are filled by the callers in rankedTabs, so their names must match
// the values passed there: T 2, place 3 and n 4 turn 'rk.h.place' into "2x2 · 3º de 4". Several
// keys are put together at run time, those of 'rk.kind.', 'rk.h.' and 'rk.r.' among them, so a
// search for the whole key may find no use. Texts with tags are read through trHtml, plain ones
// through tr. Tier names such as "Asfalto II" are fixed words and do not follow the numbers beside
// them.
registerTexts({
  'rk.loadingTop': 'Carregando o ranking…',
  'rk.emptyTop': 'Ninguém no ranking ainda. Seja o primeiro!',
  'rk.chSlots': 'Challenger · {n} de {max} vagas',
  'rk.winsOf': '{w}V/{g}',

  'rk.rw.end':
    '<b>{end}</b> Você recebe pelo Correio os prêmios do <b>maior ranque</b> que alcançar na temporada, mesmo se cair depois. Itens exclusivos e ouro, uma carta só.',
  'rk.rw.best': 'Seu maior ranque até agora: <b>{tier}</b> (os marcados chegam no fim).',
  'rk.rw.chOnly': 'Só para Challenger',
  'rk.kind.trail': 'Rastro',
  'rk.kind.paint': 'Pintura',
  'rk.kind.nitro': 'Nitro',
  'rk.rw.chNote': 'Nunca vendidos, nem no Mercado, nem de presente. Chegam no fim da temporada.',
  'rk.rw.noBuy': 'Nada disso se compra: só jogando.',
  'rk.rw.goldMax': 'O ouro é o do maior ranque (não soma).',
  'rk.rw.gemsMax': 'Diamantes: só os do ranque mais alto (não somam).',

  'rk.histEmpty': 'Suas partidas ranqueadas aparecem aqui.',
  'rk.h.w': 'V',
  'rk.h.l': 'D',
  'rk.h.place': '{T}x{T} · {place}º de {n}',
  'rk.h.void': 'anulada',
  'rk.h.dcOk': 'caiu (sem advertência)',
  'rk.h.dc': 'caiu (advertência)',
  'rk.h.left': 'saiu',
  'rk.h.afk': 'parado',
  'rk.h.cheat': 'inválida',
  'rk.h.vs': ' · contra {names}',

  'rk.r.start': '<b>Todo mundo começa com {start} PR</b> (Asfalto II) e ninguém cai abaixo de {floor}.',
  'rk.r.win':
    '<b>Como se vence:</b> a chegada fica de {from} km (Asfalto) a {to} km (Grão-Mestre e Challenger). Quem cruzar primeiro vence.',
  'rk.r.tie':
    '<b>Empate:</b> nos times, o placar é por colocação (1º de 8 vale 8 pontos, o último vale 1). Se os times empatarem nos pontos, vence o time do 1º colocado da corrida.',
  'rk.r.fair':
    '<b>Corrida justa:</b> as melhorias de Desempenho do seu carro valem (sem Potência hiper), resultado conferido pelo servidor, sem bots.',
  'rk.r.gold':
    '<b>Ouro por partida:</b> +{win} na vitória, +{loss} na derrota e +{first} na 1ª vitória do dia (até {cap} partidas por dia).',
});
// The second argument fills {points} at registration, from the same threshold that defines the
// tier, so the words cannot drift from it. The {n} of 'rk.r.ch' stays open for rulesHtml, which
// passes challengerN.
registerTexts(
  {
    'rk.chOpen': 'Challenger · vagas abertas ({points}+ PR)',
    'rk.r.ch':
      '<b>Challenger:</b> os {n} primeiros do ranking com {points}+ PR. Vaga disputada até o último segundo da temporada.',
  },
  { points: TIER_FROM.challenger },
);
// CRASH_LEAD has to supply both {metres} and {kmh}, by those names: rulesHtml reads this text
// without passing values.
registerTexts(
  {
    'rk.r.mark':
      '<b>Bateu? A marca fica.</b> Sua corrida acaba e a distância onde você bateu vira a marca. Se o rival estiver mais de {metres} m atrás, você vence na hora; se estiver mais perto, ele tem só alguns segundos para passar dela. Passou da marca, venceu (nem precisa chegar na linha). Não passou a tempo, ou bateu antes, vence quem foi mais longe. Ficou lá atrás esperando o rival bater (média abaixo de {kmh} km/h)? Perde na hora.',
  },
  CRASH_LEAD,
);
// DUEL_POINTS fills {win}, {loss}, {mostForWin}, {sparedPercent} and {mvpPercent}. In 'rk.r.justo'
// two placeholders remain, {tier} and {max}, which rulesHtml gives from ALIKE_FROM and the view.
// 'rk.r.justo' and 'rk.r.pts' are alternatives, so a change to what both say about the first duels
// has to be made twice.
registerTexts(
  {
    'rk.r.justo':
      '<b>Vitória +{win}, derrota −{loss}</b> no começo. Do {tier} para cima, contra alguém do seu PR, <b>ganho e perda são iguais</b>. Contra quem tem mais PR você ganha mais e perde menos; nunca perde mais de {max} PR numa partida. Pareado com alguém muito mais fraco porque a fila estava vazia? Perde menos.',
    'rk.r.pts':
      '<b>Vitória +{win}, derrota −{loss}</b> no começo; contra quem tem mais PR você ganha mais (até +{mostForWin}) e perde menos. Quanto mais alto o ranque, menos se ganha e mais se perde: o topo é para poucos.',
    'rk.r.walk':
      '<b>Quanto mais anda, menos perde:</b> perdeu na linha de chegada? Perde até {sparedPercent}% menos que quem bateu na largada. Subiu de ranque? Ganha escudos: as próximas derrotas não te derrubam.',
    'rk.r.teams':
      '<b>Times (2x2, 3x3, 4x4):</b> vale o melhor piloto de cada time. Enquanto alguém do time estiver na pista, o time está vivo; quando o time inteiro bate, a marca é a maior distância dele. O melhor do time vencedor ganha +{mvpPercent}% (MVP).',
  },
  DUEL_POINTS,
);
// {drops} comes from the promise about lost connections; the other penalties are told in words,
// without their lengths.
registerTexts(
  {
    'rk.r.leave':
      '<b>Sair no meio, ficar parado ou corrida impossível</b> = derrota maior e fila bloqueada por alguns minutos. Queda de internet: as {drops} primeiras do dia não dão advertência.',
  },
  FREE_DROPS,
);
// Two sources meet in this sentence: {rivals} is fixed at registration, {n} is the view's
// `minGames`, given by rewardsHtml. It is the counterpart of 'rk.rw.end' and is shown when the
// view has no `endRewards`.
registerTexts(
  {
    'rk.rw.now':
      'Chegou num ranque pela 1ª vez na temporada? O prêmio sai <b>na hora</b>, uma vez só (cair e subir de novo não repete). Precisa de {n} partidas na temporada contra {rivals} adversários diferentes. Os itens somam; diamantes e ouro valem o do maior ranque.',
  },
  { rivals: ELIGIBLE.rivals },
);
