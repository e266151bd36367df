// The limited events: when each runs, how it dresses the game, and what can be won or bought in it.
import { EVENT_TERMS } from '@/cars/cosmetics/eventLooks';
import type { EventPack, EventRecord, EventShopItem, EventTheme } from '@/progress/events/eventRecords';
import { defineReasons, type Reason } from '../../http/reasons';
import { timeOf } from '../../time/calendar';

const mission = defineReasons({
  'event.distance': 'Percorra {n} km',
  'event.near': 'Passe raspando {n} vezes',
  'event.runs': 'Termine {n} corridas',
  'event.escapes': 'Escape da polícia {n} vezes',
  'event.boostTime': 'Fique {n} segundos no nitro',
  'event.online': 'Corra online {n} vezes',
  'event.daily': 'Corra em {n} dias do evento',
  'event.missions': 'Complete as outras {n} missões',
});

/** What missions count while the event runs; `missions` are the event's other ones. */
export type EventStat = 'distance' | 'near' | 'runs' | 'escapes' | 'boostTime' | 'online' | 'daily' | 'missions';

interface PlannedMission {
  id: string;
  stat: EventStat;
  goal: number;
  text: Reason;
  reward: { gold?: number; item?: string; name?: string };
}

export interface PlannedEvent extends Pick<EventRecord, 'id' | 'name' | 'start' | 'end'> {
  theme: EventTheme;
  missions: readonly PlannedMission[];
  shop: readonly EventShopItem[];
  /** Items of the ordinary shop that cost less while it runs, and a pack that goes with it, at the shop's price. */
  onOffer: readonly string[];
  pack: Omit<EventPack, 'price'>;
}

export const EVENT_OFF_PERCENT = 25;

const PAINTS_PACK = {
  item: 'pack:visual',
  name: 'Pacote de pinturas e neon',
  desc: 'As cinco pinturas especiais e o neon RGB, para todos os seus carros.',
} as const;

const METRES_A_KM = 1000;

function plan(stat: EventStat, n: number, reward: PlannedMission['reward']): PlannedMission {
  const goal = stat === 'distance' ? n * METRES_A_KM : n;
  return { id: `${stat}${n}`, stat, goal, text: mission(`event.${stat}`, { n }), reward };
}

/** The last of an event's missions asks for all the others. */
function withLast(missions: readonly PlannedMission[], reward: PlannedMission['reward']): PlannedMission[] {
  return [...missions, plan('missions', missions.length, reward)];
}

export const isRunning = ({ start, end }: PlannedEvent, now: number): boolean => now >= start && now < end;

export const EVENTS: readonly PlannedEvent[] = [
  {
    id: 'criancas-2026',
    name: 'Dia das Crianças',
    start: timeOf('2026-10-09'),
    end: timeOf('2026-10-13'),
    theme: {
      id: 'criancas',
      accent: '#ff5fa2',
      accent2: '#ffd23a',
      glow: '#ff86cf',
      banner: 'Dia das Crianças',
      sky: { top: 0x0a0620, horizon: 0x2e163c, fog: 0x1a0e28, k: 0.5, moon: 0xfff0b0, moonScale: 190 },
      decor: { set: 'criancas', density: 1, lowDensity: 0.5, particles: 1, lightning: false },
    },
    missions: withLast(
      [
        plan('distance', EVENT_TERMS.kidsKm, { item: 'neon:kids26_pipa', name: 'Neon Pipa' }),
        plan('near', EVENT_TERMS.kidsNear, { item: 'paint:kids26_algodao', name: 'Pintura Algodão-Doce' }),
        plan('runs', 8, { gold: 300 }),
        plan('boostTime', 90, { gold: 300 }),
        plan('daily', 2, { gold: 400 }),
      ],
      { item: 'tag:kids26', name: 'CRIANÇADA' },
    ),
    shop: [],
    onOffer: ['trail:rainbow', 'paint:rgb', 'fogo:rgb'],
    pack: PAINTS_PACK,
  },
  {
    id: 'halloween-2026',
    name: 'Halloween',
    start: timeOf('2026-10-23'),
    end: timeOf('2026-11-02'),
    theme: {
      id: 'halloween',
      accent: '#ff7a1a',
      accent2: '#8b3dff',
      glow: '#ff8a2a',
      banner: 'Halloween',
      sky: { top: 0x060209, horizon: 0x260c22, fog: 0x140818, k: 0.55, moon: 0xffb05a, moonScale: 260 },
      decor: { set: 'halloween', density: 1, lowDensity: 0.5, particles: 1, lightning: true },
    },
    missions: withLast(
      [
        plan('distance', EVENT_TERMS.halloweenKm, { item: 'neon:hw26_abobora', name: 'Neon Abóbora' }),
        plan('near', EVENT_TERMS.halloweenNear, { item: 'paint:hw26_abobora', name: 'Pintura Abóbora Neon' }),
        plan('runs', 15, { gold: 400 }),
        plan('escapes', 10, { gold: 400 }),
        plan('boostTime', 240, { gold: 400 }),
        plan('online', 3, { gold: 500 }),
        plan('daily', 4, { gold: 600 }),
      ],
      { item: 'tag:hw26', name: 'HALLOWEEN' },
    ),
    shop: [
      {
        item: 'paint:hw26_assombrada',
        name: 'Pintura Assombrada',
        desc: 'Roxo quase preto, com uma névoa que se mexe na lataria.',
        gold: EVENT_TERMS.haunted,
      },
      {
        item: 'neon:hw26_fantasma',
        name: 'Neon Fantasma',
        desc: 'Verde pálido, de outro mundo.',
        gold: EVENT_TERMS.ghost,
      },
    ],
    onOffer: ['trail:ghost', 'paint:matte', 'fogo:verde'],
    pack: PAINTS_PACK,
  },
];
