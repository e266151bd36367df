// Every achievement, in its group: what it counts, how much of it, and what it brings.
import { PRIZE_PLACES } from '@/account/ranking/boards';
import { keysOf } from '@/base/fields';
import { RANK_TIER_NAMES } from '@/group/ranked/rankTiers';
import type { AchievementRarity } from '@/progress/achievements/achievementRecords';
import { TAG_GOALS } from '@/progress/achievements/tagGoals';
import { defineReasons, type Reason } from '../../http/reasons';
import type { Deed } from './deeds';

const how = defineReasons(
  {
    'ach.km': 'Rode {n} km no total',
    'ach.run': 'Termine {n} corridas',
    'ach.record': 'Faça {n} m em um Recorde',
    'ach.free': 'Faça {n} m na Pista livre',
    'ach.time': 'Aguente {n} minutos numa corrida só',
    'ach.chase': 'Faça {n} m em uma Perseguição',
    'ach.chaseT': 'Aguente {n} minutos em uma Perseguição',
    'ach.escape': 'Escape da polícia {n} vezes no total',
    'ach.escrun': 'Escape da polícia {n} vezes numa corrida só',
    'ach.near': 'Passe raspando {n} vezes no total',
    'ach.combo': 'Faça {n} raspões numa corrida só',
    'ach.nitro': 'Fique {n} minutos no nitro, somando todas as corridas',
    'ach.speed': 'Termine uma corrida com média de {n} km/h',
    'ach.win': 'Vença {n} corridas online',
    'ach.online': 'Termine {n} corridas online',
    'ach.marca': 'Vença {n} corridas online do Clássico com a marca em jogo',
    'ach.rkwin': 'Vença {n} partidas na Ranqueada',
    'ach.rktier': 'Chegue ao ranque {tier} na Ranqueada',
    'ach.rkstreak': 'Vença {n} partidas seguidas na Ranqueada',
    'ach.daily': 'Corra o Desafio do dia em {n} dias',
    'ach.dtop': 'Termine {n} Desafios do dia entre os {top} primeiros',
    'ach.dfirst': 'Termine {n} Desafios do dia em 1º lugar',
    'ach.streak': 'Pegue o ouro diário {n} dias seguidos',
    'ach.friend': '{n} amigos entram pelo seu convite',
    'ach.pass': 'Chegue ao nível {n} do Passe',
    'ach.garage': 'Corra com {n} carros diferentes',
    'ach.favourite': 'Faça {n} corridas com o mesmo carro',
  },
  { top: PRIZE_PLACES },
);
type HowKey = Parameters<typeof how>[0];

/** What an achievement brings by its rarity. The rarest often bring a name tag too. */
const GOLD: Readonly<Record<AchievementRarity, number>> = { c: 50, r: 100, e: 200, l: 300 };

export interface ListedAchievement {
  id: string;
  name: string;
  how: Reason;
  g: string;
  r: AchievementRarity;
  deed: Deed;
  goal: number;
  gold: number;
  tag: string;
}

type Step = readonly [goal: number, rarity: AchievementRarity, name: string, tag?: string];

/** An id is a prefix and its goal ("esc250"): the game knows the group by the prefix. */
function steps(prefix: string, g: string, deed: Deed, key: HowKey, list: readonly Step[]): ListedAchievement[] {
  return list.map(([goal, r, name, tag = '']) => ({
    id: `${prefix}${goal}`,
    name,
    how: how(key, { n: goal }),
    g,
    r,
    deed,
    goal,
    gold: GOLD[r],
    tag,
  }));
}

const TIERS = keysOf(RANK_TIER_NAMES);
const tierSteps = steps('rkt', 'rktier', 'rankTier', 'ach.rktier', [
  [3, 'c', 'Turbo ligado'],
  [6, 'r', 'Nome de lenda'],
  [TAG_GOALS.cqsober, 'l', 'Ranque Grão-Mestre', 'cqsober'],
]).map((step) => ({ ...step, how: how('ach.rktier', { tier: RANK_TIER_NAMES[TIERS[step.goal - 1]] }) }));

export const ACHIEVEMENTS: readonly ListedAchievement[] = [
  ...steps('km', 'km', 'km', 'ach.km', [
    [50, 'c', 'Asfalto quente'],
    [500, 'r', 'Estradeiro'],
    [2500, 'e', 'De norte a sul'],
    [TAG_GOALS.cqodo, 'l', 'Cinturão da Terra', 'cqodo'],
  ]),
  ...steps('run', 'run', 'runs', 'ach.run', [
    [10, 'c', 'Pegando o jeito'],
    [50, 'r', 'Rotina de pista'],
    [250, 'e', 'Sem folga'],
    [1000, 'l', 'Mil largadas'],
  ]),
  ...steps('rec', 'record', 'record', 'ach.record', [
    [3000, 'c', 'Bom de estrada'],
    [TAG_GOALS.cqlonga, 'r', 'Dez quilômetros', 'cqlonga'],
    [50_000, 'e', 'Sem olhar para trás'],
    [TAG_GOALS.cqhorizonte, 'l', 'Além do horizonte', 'cqhorizonte'],
  ]),
  ...steps('free', 'free', 'free', 'ach.free', [
    [5000, 'c', 'Passeio noturno'],
    [25_000, 'r', 'Estrada aberta'],
    [TAG_GOALS.cqlivre, 'l', 'Pista sem fim', 'cqlivre'],
  ]),
  ...steps('time', 'time', 'minutes', 'ach.time', [
    [5, 'c', 'Olhos na pista'],
    [15, 'r', 'Ritmo de viagem'],
    [TAG_GOALS.cqfolego, 'l', 'Fôlego de ferro', 'cqfolego'],
  ]),
  ...steps('chase', 'chase', 'chase', 'ach.chase', [
    [3000, 'c', 'Na mira da sirene'],
    [25_000, 'r', 'Ninguém me pega'],
    [TAG_GOALS.cqsombra, 'l', 'Sombra da estrada', 'cqsombra'],
  ]),
  ...steps('chaseT', 'chaseT', 'chaseMinutes', 'ach.chaseT', [
    [3, 'c', 'Sirene no retrovisor'],
    [10, 'r', 'Fuga demorada'],
    [30, 'e', 'A noite toda fugindo'],
  ]),
  ...steps('esc', 'escape', 'escapes', 'ach.escape', [
    [10, 'c', 'Perdeu de vista'],
    [50, 'r', 'Liso feito sabão'],
    [TAG_GOALS.cqfuga, 'e', 'Fugitivo', 'cqfuga'],
    [1000, 'l', 'Procurado em todo lugar'],
  ]),
  ...steps('escrun', 'escrun', 'escapesInRun', 'ach.escrun', [
    [3, 'c', 'Três de uma vez'],
    [10, 'r', 'Sumiu na curva'],
    [TAG_GOALS.cqescap, 'l', 'Escapista', 'cqescap'],
  ]),
  ...steps('near', 'near', 'nearMisses', 'ach.near', [
    [100, 'c', 'Por um triz'],
    [1000, 'r', 'Milimétrico'],
    [TAG_GOALS.cqrasp, 'e', 'Mestre do raspão', 'cqrasp'],
    [TAG_GOALS.cqfio, 'l', 'Rei do raspão', 'cqfio'],
  ]),
  ...steps('combo', 'combo', 'nearMissesInRun', 'ach.combo', [
    [20, 'c', 'Costurando'],
    [75, 'r', 'Mão firme'],
    [TAG_GOALS.cqagulha, 'l', 'Agulha no palheiro', 'cqagulha'],
  ]),
  ...steps('nitro', 'nitro', 'nitroMinutes', 'ach.nitro', [
    [10, 'c', 'Pé no fundo'],
    [60, 'r', 'Uma hora de chama'],
    [TAG_GOALS.cqnitro, 'e', 'Nitro puro', 'cqnitro'],
  ]),
  ...steps('avg', 'speed', 'averageKmh', 'ach.speed', [
    [100, 'c', 'Ritmo bom'],
    [TAG_GOALS.cqveloz, 'r', 'Ritmo de lenda', 'cqveloz'],
    [240, 'e', 'Só um borrão'],
    [TAG_GOALS.cqrelamp, 'l', 'Ritmo de relâmpago', 'cqrelamp'],
  ]),
  ...steps('win', 'win', 'wins', 'ach.win', [
    [3, 'c', 'Gostinho de vitória'],
    [15, 'r', 'Nome conhecido'],
    [TAG_GOALS.cqvit, 'e', 'Vencedor', 'cqvit'],
    [TAG_GOALS.cqrei, 'l', 'Centenário', 'cqrei'],
  ]),
  ...steps('onl', 'online', 'online', 'ach.online', [
    [5, 'c', 'Boa companhia'],
    [50, 'r', 'Figurinha carimbada'],
    [250, 'e', 'Já é da casa'],
  ]),
  ...steps('cm', 'marca', 'markWins', 'ach.marca', [
    [3, 'r', 'De olho na marca'],
    [TAG_GOALS.cqmarca, 'l', 'Dono da marca', 'cqmarca'],
  ]),
  ...steps('rkw', 'rkwin', 'rankedWins', 'ach.rkwin', [
    [5, 'c', 'Duelo aceito'],
    [50, 'e', 'Duelista'],
  ]),
  ...tierSteps,
  ...steps('rks', 'rkstreak', 'rankedStreak', 'ach.rkstreak', [
    [3, 'r', 'Embalado'],
    [10, 'l', 'Imparável'],
  ]),
  ...steps('daily', 'daily', 'dailies', 'ach.daily', [
    [5, 'c', 'Ritual da noite'],
    [30, 'r', 'Compromisso marcado'],
    [100, 'e', 'Todo santo dia'],
  ]),
  ...steps('dt', 'dtop', 'dailyTops', 'ach.dtop', [[3, 'r', 'Entre os dez']]),
  ...steps('dw', 'dtop', 'dailyFirsts', 'ach.dfirst', [[TAG_GOALS.cqtopo, 'l', 'Dono do dia', 'cqtopo']]),
  ...steps('streak', 'streak', 'dailyStreak', 'ach.streak', [
    [7, 'c', 'Semana cheia'],
    [TAG_GOALS.cqfiel, 'e', 'Fiel ao asfalto', 'cqfiel'],
    [TAG_GOALS.cqcem, 'l', 'Cem dias', 'cqcem'],
  ]),
  ...steps('ref', 'friend', 'friends', 'ach.friend', [
    [3, 'r', 'Boa influência'],
    [TAG_GOALS.cqamb, 'l', 'Embaixador', 'cqamb'],
  ]),
  ...steps('pass', 'pass', 'passTier', 'ach.pass', [
    [10, 'c', 'Passe em dia'],
    [TAG_GOALS.cqpasse, 'e', 'Passe completo', 'cqpasse'],
  ]),
  ...steps('cars', 'garage', 'cars', 'ach.garage', [
    [5, 'c', 'Garagem variada'],
    [TAG_GOALS.cqcol, 'e', 'Colecionador', 'cqcol'],
  ]),
  ...steps('fav', 'garage', 'favourite', 'ach.favourite', [[100, 'r', 'Parceiro de estrada']]),
];
