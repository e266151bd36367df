// Every achievement, in its group: what it counts, how much of it, and what it brings.
import { PRIZE_PLACES } from '@/account/ranking/boards';
import { RANK_TIER_NAMES } from '@/account/ranking/rankTiers';
import { TAG_GOALS } from '@/account/tags/tagGoals';
import { keysOf } from '@/base/fields';
import type { AchievementRarity } from '@/progress/achievements/achievementRecords';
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

/** What brings a name tag has that in place of its goal. */
type Step = readonly [goal: number | keyof typeof TAG_GOALS, rarity: AchievementRarity, name: string];

/** An id is a prefix and its goal ("esc250"): the game knows the group by the prefix. */
function steps(prefix: string, g: string, deed: Deed, key: HowKey, list: readonly Step[]): ListedAchievement[] {
  return list.map(([goalOrTag, r, name]) => {
    const [goal, tag] = typeof goalOrTag === 'number' ? [goalOrTag, ''] : [TAG_GOALS[goalOrTag], goalOrTag];
    return { id: `${prefix}${goal}`, name, how: how(key, { n: goal }), g, r, deed, goal, gold: GOLD[r], tag };
  });
}

const TIERS = keysOf(RANK_TIER_NAMES);
const tierSteps = steps('rkt', 'rktier', 'rankTier', 'ach.rktier', [
  [3, 'c', 'Turbo ligado'],
  [6, 'r', 'Nome de lenda'],
  ['cqsober', 'l', 'Ranque Grão-Mestre'],
]).map((step) => ({ ...step, how: how('ach.rktier', { tier: RANK_TIER_NAMES[TIERS[step.goal - 1]] }) }));

export const ACHIEVEMENTS: readonly ListedAchievement[] = [
  ...steps('km', 'km', 'km', 'ach.km', [
    [50, 'c', 'Asfalto quente'],
    [500, 'r', 'Estradeiro'],
    [2500, 'e', 'De norte a sul'],
    ['cqodo', 'l', 'Cinturão da Terra'],
  ]),
  ...steps('run', 'run', 'runs', 'ach.run', [
    [10, 'c', 'Pegando o jeito'],
    [50, 'r', 'Rotina de pista'],
    [250, 'e', 'Sem folga'],
    [1000, 'l', 'Mil largadas'],
  ]),
  ...steps('rec', 'record', 'record', 'ach.record', [
    [3000, 'c', 'Bom de estrada'],
    ['cqlonga', 'r', 'Dez quilômetros'],
    [50_000, 'e', 'Sem olhar para trás'],
    ['cqhorizonte', 'l', 'Além do horizonte'],
  ]),
  ...steps('free', 'free', 'free', 'ach.free', [
    [5000, 'c', 'Passeio noturno'],
    [25_000, 'r', 'Estrada aberta'],
    ['cqlivre', 'l', 'Pista sem fim'],
  ]),
  ...steps('time', 'time', 'minutes', 'ach.time', [
    [5, 'c', 'Olhos na pista'],
    [15, 'r', 'Ritmo de viagem'],
    ['cqfolego', 'l', 'Fôlego de ferro'],
  ]),
  ...steps('chase', 'chase', 'chase', 'ach.chase', [
    [3000, 'c', 'Na mira da sirene'],
    [25_000, 'r', 'Ninguém me pega'],
    ['cqsombra', 'l', 'Sombra da estrada'],
  ]),
  ...steps('chaseT', 'chaseT', 'chaseMinutes', 'ach.chaseT', [
    [3, 'c', 'Sirene no retrovisor'],
    [10, 'r', 'Fuga demorada'],
    [30, 'e', 'A noite toda fugindo'],
  ]),
  ...steps('esc', 'escape', 'escapes', 'ach.escape', [
    [10, 'c', 'Perdeu de vista'],
    [50, 'r', 'Liso feito sabão'],
    ['cqfuga', 'e', 'Fugitivo'],
    [1000, 'l', 'Procurado em todo lugar'],
  ]),
  ...steps('escrun', 'escrun', 'escapesInRun', 'ach.escrun', [
    [3, 'c', 'Três de uma vez'],
    [10, 'r', 'Sumiu na curva'],
    ['cqescap', 'l', 'Escapista'],
  ]),
  ...steps('near', 'near', 'nearMisses', 'ach.near', [
    [100, 'c', 'Por um triz'],
    [1000, 'r', 'Milimétrico'],
    ['cqrasp', 'e', 'Mestre do raspão'],
    ['cqfio', 'l', 'Rei do raspão'],
  ]),
  ...steps('combo', 'combo', 'nearMissesInRun', 'ach.combo', [
    [20, 'c', 'Costurando'],
    [75, 'r', 'Mão firme'],
    ['cqagulha', 'l', 'Agulha no palheiro'],
  ]),
  ...steps('nitro', 'nitro', 'nitroMinutes', 'ach.nitro', [
    [10, 'c', 'Pé no fundo'],
    [60, 'r', 'Uma hora de chama'],
    ['cqnitro', 'e', 'Nitro puro'],
  ]),
  ...steps('avg', 'speed', 'averageKmh', 'ach.speed', [
    [100, 'c', 'Ritmo bom'],
    ['cqveloz', 'r', 'Ritmo de lenda'],
    [240, 'e', 'Só um borrão'],
    ['cqrelamp', 'l', 'Ritmo de relâmpago'],
  ]),
  ...steps('win', 'win', 'wins', 'ach.win', [
    [3, 'c', 'Gostinho de vitória'],
    [15, 'r', 'Nome conhecido'],
    ['cqvit', 'e', 'Vencedor'],
    ['cqrei', 'l', 'Centenário'],
  ]),
  ...steps('onl', 'online', 'online', 'ach.online', [
    [5, 'c', 'Boa companhia'],
    [50, 'r', 'Figurinha carimbada'],
    [250, 'e', 'Já é da casa'],
  ]),
  ...steps('cm', 'marca', 'markWins', 'ach.marca', [
    [3, 'r', 'De olho na marca'],
    ['cqmarca', 'l', 'Dono da marca'],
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
  ...steps('dw', 'dtop', 'dailyFirsts', 'ach.dfirst', [['cqtopo', 'l', 'Dono do dia']]),
  ...steps('streak', 'streak', 'dailyStreak', 'ach.streak', [
    [7, 'c', 'Semana cheia'],
    ['cqfiel', 'e', 'Fiel ao asfalto'],
    ['cqcem', 'l', 'Cem dias'],
  ]),
  ...steps('ref', 'friend', 'friends', 'ach.friend', [
    [3, 'r', 'Boa influência'],
    ['cqamb', 'l', 'Embaixador'],
  ]),
  ...steps('pass', 'pass', 'passTier', 'ach.pass', [
    [10, 'c', 'Passe em dia'],
    ['cqpasse', 'e', 'Passe completo'],
  ]),
  ...steps('cars', 'garage', 'cars', 'ach.garage', [
    [5, 'c', 'Garagem variada'],
    ['cqcol', 'e', 'Colecionador'],
  ]),
  ...steps('fav', 'garage', 'favourite', 'ach.favourite', [[100, 'r', 'Parceiro de estrada']]),
];
