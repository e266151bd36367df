// Every way to earn gold or gems, with the numbers of today.
import { INVITATION_REWARD } from '@/account/invitationReward';
import { PUSH_BONUS } from '@/account/push/pushTopics';
import { MILESTONE_RUN } from '@/account/runs/runRules';
import { brasiliaDay } from '@/base/brasilia';
import type { LaunchSwitch } from '@/base/launchTable';
import { CARREIRA_FASES } from '@/career/phases/careerPhases';
import { premiosOf } from '@/career/rules/phaseRules';
import { MARKET_RULES } from '@/economy/market/marketRecords';
import { RUN_GOLD } from '@/economy/promisedGifts';
import { WHEEL_ODDS } from '@/economy/spin/wheelPrizes';
import { MEET_RULES } from '@/group/meet/meetRecords';
import { REPORT_GEMS } from '@/progress/roadmap/reportRules';
import { MEDAL_GOLD, MEDAL_STEPS_KM } from '@/social/profile/kmMedals';
import type { BackEnd } from '../BackEnd';
import { DUEL_GOLD } from '../group/ranked/duel/duelPrizes';
import { rankedMode } from '../group/ranked/rankedMode';
import { PRIZES as TOURNAMENT_PRIZES } from '../group/tournaments/tournamentRules';
import { defineReasons, type Reason, worded } from '../http/reasons';
import { route } from '../http/route';
import { GIFTS } from '../live/mods/liveTuning';
import { ACHIEVEMENTS } from '../progress/achievements/achievementList';
import { MISSIONS_GOLD } from '../progress/daily/dailyMissions';
import { DAILY_WEEK, seventhGems } from '../progress/daily/dailyReward';
import { runMilestone } from '../progress/daily/runMilestones';
import { GOLD_A_LEVEL } from '../progress/levels/levelGifts';
import { PRIZES } from '../ranking/prizes';
import { switchOn } from '../status/switches';
import { sameForAll } from '../store/sameForAll';
import { mostGoldOfDay } from './containers/contents';
import { TIERS } from './containers/tiers';
import { MERIT_OFFERS } from './merit/meritOffers';

const reason = defineReasons({
  'earn.runs': 'Corridas',
  'earn.runsText': 'Toda corrida paga pela distância, pelos raspões e pelas fugas da polícia.',
  'earn.aDay': 'até {n} por dia',
  'earn.upTo': 'até {n}',
  'earn.each': '+{n}',
  'earn.missions': 'Diária e missões',
  'earn.missionsText': 'Ouro todo dia só por entrar, e três missões novas à meia-noite.',
  'earn.seventh': 'Sétimo dia seguido',
  'earn.seventhText': 'Pegue a recompensa diária sete dias sem falhar: no sétimo ela traz diamantes.',
  'earn.milestone': 'Marcos de corridas',
  'earn.milestoneText': 'A cada {runs} corridas de {km} km ou mais.',
  'earn.pass': 'Passe da temporada',
  'earn.passText': 'Cada nível que você sobe jogando tem uma recompensa.',
  'earn.passTag': 'por nível',
  'earn.levels': 'Nível da conta',
  'earn.levelsText': 'Toda corrida dá XP, e cada nível novo traz ouro.',
  'earn.achievements': 'Conquistas',
  'earn.achievementsText': 'Cada conquista nova traz ouro pelo Correio.',
  'earn.containers': 'Containers',
  'earn.containersText': 'Caem no fim das corridas e abrem de graça, só esperando o tempo.',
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
  'earn.meet': 'Quinta Corvena',
  'earn.meetText': 'Toda quinta à noite. Os donos dos melhores tempos recebem pelo Correio.',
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
  /** Some have a button in the game. */
  id: string;
  title: Reason;
  text: Reason;
  tag: Reason;
}

type TopicOf<Key> = Key extends `earn.${infer Topic}Text` ? Topic : never;
type Topic = TopicOf<Parameters<typeof reason>[0]>;

/** @param id where another way's button leads there too */
function way(topic: Topic, tag: Reason, params?: Parameters<typeof reason>[1], id: string = topic): Way {
  return { id, title: reason(`earn.${topic}`), text: reason(`earn.${topic}Text`, params), tag };
}

const tellWay = ({ id, ...texts }: Way) => ({ id, ...worded(texts) });

const each = (n = 0) => reason('earn.each', { n });
const upTo = (n: number) => reason('earn.upTo', { n });
const aDay = (n: number) => reason('earn.aDay', { n });

const [WINNER] = PRIZES;
const LAST_FASE = premiosOf(CARREIRA_FASES[CARREIRA_FASES.length - 1]);
const MOST = {
  medal: MEDAL_GOLD[MEDAL_STEPS_KM[MEDAL_STEPS_KM.length - 1]],
  achievement: Math.max(...ACHIEVEMENTS.map(({ gold }) => gold)),
  drawnContainer: Math.max(...Object.values(TIERS).flatMap(({ prizes }) => prizes.map(({ gold = 0 }) => gold))),
  merit: Math.max(...MERIT_OFFERS.map(({ gold = 0 }) => gold)),
  wheel: Math.max(...WHEEL_ODDS.flatMap(({ amount = [] }) => amount)),
  career: LAST_FASE.vitoria + LAST_FASE.estrela2 + LAST_FASE.estrela3 + LAST_FASE.capitulo,
  tournament: {
    gold: Math.max(...TOURNAMENT_PRIZES.places.map(({ instead }) => instead)),
    gems: Math.max(...TOURNAMENT_PRIZES.places.map(({ gems }) => gems)),
  },
} as const;

const PASS_WAY = way('pass', reason('earn.passTag'));

function goldWays(backEnd: BackEnd): Way[] {
  const on = (name: LaunchSwitch) => switchOn(backEnd, name);
  const container = on('merito') ? mostGoldOfDay(backEnd, brasiliaDay(backEnd.clock.now())) : MOST.drawnContainer;
  const ways = [
    way('runs', aDay(RUN_GOLD.aDay)),
    way('missions', aDay(Math.max(...DAILY_WEEK) + MISSIONS_GOLD)),
    PASS_WAY,
    on('niveis') && way('levels', each(GOLD_A_LEVEL)),
    on('containers') && way('containers', upTo(container)),
    way('daily', upTo(WINNER.daily.gold)),
    on('merito') ? way('merit', upTo(MOST.merit)) : way('spin', upTo(MOST.wheel)),
    way('ref', each(INVITATION_REWARD.gold)),
    way('push', each(PUSH_BONUS.gold)),
    way('medals', upTo(MOST.medal)),
    way('achievements', upTo(MOST.achievement)),
    way('live', aDay(GIFTS.cap * GIFTS.unit)),
    on('carreira') && way('career', upTo(MOST.career)),
    rankedMode(backEnd) === 'on' && way('ranked', aDay(DUEL_GOLD.capGames * DUEL_GOLD.win + DUEL_GOLD.firstWin)),
    on('torneios') && way('tournaments', upTo(MOST.tournament.gold)),
  ];
  return ways.filter((one) => one !== false);
}

function gemWays(backEnd: BackEnd): Way[] {
  const on = (name: LaunchSwitch) => switchOn(backEnd, name);
  const pct = MARKET_RULES.payout * 100;
  const milestone = runMilestone(backEnd, null);
  const ways = [
    PASS_WAY,
    seventhGems(backEnd) > 0 && way('seventh', each(seventhGems(backEnd)), undefined, 'missions'),
    milestone && way('milestone', each(milestone.gems), { runs: milestone.runs, ...MILESTONE_RUN }),
    !on('semDiamanteGratis') && way('daily', upTo(WINNER.daily.gems)),
    on('quinta') && way('meet', upTo(MEET_RULES.premios[0])),
    on('torneios') && way('tournaments', upTo(MOST.tournament.gems)),
    way('market', reason('earn.marketTag', { pct }), { pct }),
    way('feedback', upTo(REPORT_GEMS.most)),
  ];
  return ways.filter((one) => one !== false && one !== undefined);
}

const earnGuide = sameForAll((backEnd) => ({
  gold: goldWays(backEnd).map(tellWay),
  gems: gemWays(backEnd).map(tellWay),
  ...worded({ rule: reason('earn.rule') }),
}));

export const earnRoutes = {
  'GET /api/earn': route({ access: 'anyone', handle: ({ backEnd }) => earnGuide(backEnd) }),
};
