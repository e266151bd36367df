// Every way to earn gold or gems, with the numbers of today.
import { CARREIRA_FASES } from '@/career/phases/careerPhases';
import { premiosOf } from '@/career/rules/phaseRules';
import { MARKET_RULES } from '@/economy/market/marketRecords';
import { WHEEL_ODDS } from '@/economy/spin/wheelPrizes';
import { MEDAL_GOLD, MEDAL_STEPS_KM } from '@/social/profile/kmMedals';
import type { BackEnd } from '../BackEnd';
import { DUEL_GOLD } from '../group/ranked/duel/duelPrizes';
import { rankedMode } from '../group/ranked/rankedMode';
import { PRIZES as TOURNAMENT_PRIZES } from '../group/tournaments/tournamentRules';
import { defineReasons, type Reason, worded } from '../http/reasons';
import { route } from '../http/route';
import { GIFTS } from '../live/mods/liveTuning';
import { MISSIONS_GOLD } from '../progress/daily/dailyMissions';
import { DAILY_WEEK } from '../progress/daily/dailyReward';
import { PUSH_BONUS } from '../push/pushBonus';
import { PRIZES } from '../ranking/prizes';
import { INVITATION_REWARD } from '../runs/invitations';
import { GOLD_A_DAY } from '../runs/runGold';
import { switchOn } from '../status/switches';
import { MERIT_OFFERS } from './merit/meritOffers';

const reason = defineReasons({
  'earn.runs': 'Corridas',
  'earn.runsText': 'Toda corrida paga pela distância, pelos raspões e pelas fugas da polícia.',
  'earn.aDay': 'até {n} por dia',
  'earn.upTo': 'até {n}',
  'earn.each': '+{n}',
  'earn.missions': 'Diária e missões',
  'earn.missionsText': 'Ouro todo dia só por entrar, e três missões novas à meia-noite.',
  'earn.pass': 'Passe da temporada',
  'earn.passText': 'Cada nível que você sobe jogando tem uma recompensa.',
  'earn.passTag': 'por nível',
  'earn.daily': 'Desafio do dia',
  'earn.dailyText': 'A mesma pista para todo mundo, um dia inteiro. Os dez que vão mais longe recebem pelo Correio.',
  'earn.ref': 'Convites',
  'earn.refText': 'Chame um amigo pelo seu link: depois das primeiras corridas dele, os dois ganham.',
  'earn.push': 'Notificações',
  'earn.pushText': 'Ative os avisos do jogo neste navegador. O bônus chega no Correio, uma vez só.',
  'earn.medals': 'Medalhas de quilômetros',
  'earn.medalsText': 'Cada marca da sua estrada traz uma carta com ouro.',
  'earn.live': 'Noites de evento',
  'earn.liveText': 'Toda sexta à noite as corridas pagam em dobro. E quando chove presente, cada um vale ouro.',
  'earn.ranked': 'Duelo Ranqueado',
  'earn.rankedText':
    'Cada partida paga, a vitória mais, e a primeira do dia muito mais. No fim da temporada vem uma carta.',
  'earn.career': 'Carreira',
  'earn.careerText': 'Cada fase vencida paga, e cada estrela paga mais.',
  'earn.tournaments': 'Torneios',
  'earn.tournamentsText': 'Inscreva-se nos campeonatos dos influenciadores. Os cinco primeiros recebem pelo Correio.',
  'earn.merit': 'Prêmios de Mérito',
  'earn.meritText': 'Troque cones por ouro. Eles vêm do Correio, Desafio do dia e convites.',
  'earn.spin': 'Giro Corvena',
  'earn.spinText': 'Gire por ouro, VIP e carros. Giros vêm do Desafio do dia, convites e presentes.',
  'earn.market': 'Mercado',
  'earn.marketText':
    'Monte um carro e venda para outros pilotos: {pct}% de cada venda é seu, e você continua com o carro.',
  'earn.marketTag': '{pct}% por venda',
  'earn.feedback': 'Relatos e ideias',
  'earn.feedbackText': 'Conte um bug ou uma ideia. O que ajuda o jogo traz prêmio pelo Correio.',
  'earn.rule': 'Ouro e diamante não se trocam entre si.',
});

interface Way {
  id: string;
  title: Reason;
  text: Reason;
  tag: Reason;
}

const tellWay = ({ id, ...texts }: Way) => ({ id, ...worded(texts) });

const [WINNER] = PRIZES;
const [CHAMPION] = TOURNAMENT_PRIZES.places;
const LARGEST_MEDAL = MEDAL_GOLD[MEDAL_STEPS_KM[MEDAL_STEPS_KM.length - 1]];
const MERIT_GOLD = Math.max(...MERIT_OFFERS.map(({ gold = 0 }) => gold));
const WHEEL_GOLD = Math.max(...WHEEL_ODDS.flatMap(({ amount = [] }) => amount));
/** For the gravest faults. */
const FEEDBACK_GEMS = 5000;

function dailyWay(most: number): Way {
  return {
    id: 'daily',
    title: reason('earn.daily'),
    text: reason('earn.dailyText'),
    tag: reason('earn.upTo', { n: most }),
  };
}

const MISSIONS_WAY: Way = {
  id: 'missions',
  title: reason('earn.missions'),
  text: reason('earn.missionsText'),
  tag: reason('earn.aDay', { n: Math.max(...DAILY_WEEK) + MISSIONS_GOLD }),
};
const PASS_WAY: Way = {
  id: 'pass',
  title: reason('earn.pass'),
  text: reason('earn.passText'),
  tag: reason('earn.passTag'),
};

const LIVE_WAY: Way = {
  id: 'live',
  title: reason('earn.live'),
  text: reason('earn.liveText'),
  tag: reason('earn.aDay', { n: GIFTS.cap * GIFTS.unit }),
};
const RANKED_WAY: Way = {
  id: 'ranked',
  title: reason('earn.ranked'),
  text: reason('earn.rankedText'),
  tag: reason('earn.aDay', { n: DUEL_GOLD.capGames * DUEL_GOLD.win + DUEL_GOLD.firstWin }),
};
const CAREER_WAY: Way = {
  id: 'career',
  title: reason('earn.career'),
  text: reason('earn.careerText'),
  tag: reason('earn.upTo', { n: premiosOf(CARREIRA_FASES[CARREIRA_FASES.length - 1]).vitoria }),
};
const TOURNAMENT_WAY: Way = {
  id: 'tournaments',
  title: reason('earn.tournaments'),
  text: reason('earn.tournamentsText'),
  tag: reason('earn.upTo', { n: CHAMPION.instead }),
};

function luckWay(backEnd: BackEnd): Way {
  const [id, most] = switchOn(backEnd, 'merito') ? (['merit', MERIT_GOLD] as const) : (['spin', WHEEL_GOLD] as const);
  return {
    id,
    title: reason(`earn.${id}`),
    text: reason(`earn.${id}Text`),
    tag: reason('earn.upTo', { n: most }),
  };
}

function goldWays(backEnd: BackEnd): Way[] {
  return [
    {
      id: 'runs',
      title: reason('earn.runs'),
      text: reason('earn.runsText'),
      tag: reason('earn.aDay', { n: GOLD_A_DAY }),
    },
    MISSIONS_WAY,
    PASS_WAY,
    dailyWay(WINNER.daily.gold),
    luckWay(backEnd),
    {
      id: 'ref',
      title: reason('earn.ref'),
      text: reason('earn.refText'),
      tag: reason('earn.each', { n: INVITATION_REWARD.gold }),
    },
    {
      id: 'push',
      title: reason('earn.push'),
      text: reason('earn.pushText'),
      tag: reason('earn.each', { n: PUSH_BONUS.gold }),
    },
    {
      id: 'medals',
      title: reason('earn.medals'),
      text: reason('earn.medalsText'),
      tag: reason('earn.upTo', { n: LARGEST_MEDAL }),
    },
    LIVE_WAY,
    ...(switchOn(backEnd, 'carreira') ? [CAREER_WAY] : []),
    ...(rankedMode(backEnd) === 'on' ? [RANKED_WAY] : []),
    ...(switchOn(backEnd, 'torneios') ? [TOURNAMENT_WAY] : []),
  ];
}

function gemWays(backEnd: BackEnd): Way[] {
  const pct = MARKET_RULES.payout * 100;
  const market: Way = {
    id: 'market',
    title: reason('earn.market'),
    text: reason('earn.marketText', { pct }),
    tag: reason('earn.marketTag', { pct }),
  };
  const feedback: Way = {
    id: 'feedback',
    title: reason('earn.feedback'),
    text: reason('earn.feedbackText'),
    tag: reason('earn.upTo', { n: FEEDBACK_GEMS }),
  };
  const free = switchOn(backEnd, 'semDiamanteGratis') ? [] : [dailyWay(WINNER.daily.gems)];
  return [PASS_WAY, ...free, market, feedback];
}

export const earnRoutes = {
  'GET /api/earn': route({
    access: 'anyone',
    handle: ({ backEnd }) => ({
      gold: goldWays(backEnd).map(tellWay),
      gems: gemWays(backEnd).map(tellWay),
      ...worded({ rule: reason('earn.rule') }),
    }),
  }),
};
