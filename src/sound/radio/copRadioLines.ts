/** What the police say on their radio, and how urgent each thing is. */
import { keysOf } from '@/base/fields';

interface CueRule {
  /** A waiting cue gives way to one as urgent; a line being spoken only to a more urgent one. */
  readonly pri: number;
  /** Seconds until it may be spoken, and how many more it may wait for its turn. */
  readonly delay: number;
  readonly ttl: number;
  /** Seconds in which the same cue is not taken again. */
  readonly cool: number;
}

/** In the order in which their clips are fetched. */
export const RADIO_CUES = {
  start: { pri: 3, delay: 1, ttl: 4, cool: 0 },
  radar: { pri: 3, delay: 1, ttl: 4, cool: 0 },
  lost: { pri: 5, delay: 0.5, ttl: 3, cool: 0 },
  callOff: { pri: 5, delay: 0.5, ttl: 3, cool: 0 },
  busted: { pri: 4, delay: 0.6, ttl: 3, cool: 0 },
  down: { pri: 4, delay: 1, ttl: 3, cool: 0 },
  backup: { pri: 2, delay: 0.9, ttl: 5, cool: 20 },
  close: { pri: 1, delay: 0.35, ttl: 3, cool: 15 },
  dark: { pri: 1, delay: 0.6, ttl: 2.5, cool: 25 },
  heliIn: { pri: 2, delay: 0.6, ttl: 5, cool: 30 },
  heliOn: { pri: 2, delay: 0.5, ttl: 5, cool: 30 },
  tunnel: { pri: 4, delay: 0.4, ttl: 2.5, cool: 10 },
  heliOff: { pri: 1, delay: 0.9, ttl: 3, cool: 30 },
} as const satisfies Record<string, CueRule>;

export type RadioCue = keyof typeof RADIO_CUES;

/** One line of each is fetched when the first helicopter shows up, and of all others with the first police car. */
export const HELI_CUES: readonly RadioCue[] = ['heliIn', 'heliOn', 'tunnel', 'heliOff'];
export const GROUND_CUES = keysOf(RADIO_CUES).filter((cue) => !HELI_CUES.includes(cue));

export interface RadioLine {
  /** The name of its clip. */
  readonly id: string;
  readonly text: string;
}

/** The clips are numbered in the order of their texts: a new line goes at the end. */
const clips = (name: string, ...texts: string[]): RadioLine[] =>
  texts.map((text, index) => ({ id: `${name}-${index + 1}`, text }));

export const RADIO_LINES: Readonly<Record<RadioCue, readonly RadioLine[]>> = {
  start: clips(
    'start',
    'O suspeito não parou. Em perseguição!',
    'Todas as unidades: perseguição em alta velocidade.',
    'Ele não vai encostar. Em perseguição!',
    'Ele passou voando por mim. Indo atrás!',
    'Todas as unidades: suspeito fugindo em alta velocidade.',
    'Sirene ligada. O suspeito está fugindo!',
  ),
  radar: clips(
    'radar',
    'O radar pegou ele muito acima do limite. Em perseguição!',
    'O radar pegou ele voando. Indo atrás!',
  ),
  backup: clips(
    'backup',
    'Pedindo reforço! O suspeito continua fugindo!',
    'Segunda viatura chegando. Fechando o cerco!',
    'Entendido. Mais viaturas a caminho.',
    'Reforço aqui. Estou logo atrás!',
  ),
  heliIn: clips(
    'heliin',
    'Helicóptero a caminho da sua posição.',
    'Helicóptero chegando. Quase em cima.',
    'Pedindo apoio aéreo!',
  ),
  heliOn: clips(
    'helion',
    'Helicóptero em cima. Holofote no suspeito.',
    'Estou com ele no holofote. Todas as unidades, fechem o cerco.',
    'De olho no suspeito lá de cima.',
  ),
  tunnel: clips(
    'tunnel',
    'Ele entrou no túnel. Perdi ele!',
    'Sem visão do alto. Ele está no túnel.',
    'Perdi ele no holofote. Está no túnel.',
    'Entendido. O helicóptero perdeu ele no túnel.',
  ),
  heliOff: clips('helioff', 'Helicóptero saindo. Pouco combustível.', 'Helicóptero voltando para a base.'),
  lost: clips(
    'lost',
    'Perdemos o suspeito de vista.',
    'Perdi ele no trânsito. Sem visão.',
    'O suspeito escapou. Voltando para a patrulha.',
    'Todas as unidades: o suspeito sumiu. Voltem à patrulha.',
    'Ele sumiu. Não vejo ele em lugar nenhum.',
  ),
  callOff: clips(
    'calloff',
    'Todas as unidades: encerrem a perseguição. Perigoso demais.',
    'Perseguição encerrada. Recuando.',
    'Cancelem. Todas as unidades, recuem.',
  ),
  dark: clips(
    'dark',
    'Ele apagou os faróis! O suspeito está no escuro.',
    'Suspeito sem farol. Atenção.',
    'O suspeito apagou tudo. Mal consigo ver ele.',
  ),
  close: clips(
    'close',
    'Ele perdeu velocidade. Fechem o cerco!',
    'Contato! Encostem nele!',
    'Ele está perdendo velocidade. Não larguem!',
    'Estou colado no para-choque dele!',
  ),
  busted: clips(
    'busted',
    'Pegamos ele. Suspeito detido.',
    'Pegamos ele! Suspeito detido.',
    'Entendido, suspeito detido. Bom trabalho.',
    'Suspeito cercado. Mãos onde eu possa ver!',
  ),
  down: clips(
    'down',
    'O carro do suspeito bateu!',
    'Ele bateu feio! O suspeito está fora!',
    'Entendido, o carro do suspeito bateu. Mandando o resgate.',
    'O suspeito bateu. Perseguição encerrada.',
  ),
};

/** The beep before every line. */
export const CHIRP_CLIP = 'chirp';

/** Relative to the page. */
export function clipAddress(id: string): string {
  return `audio/police/${id}.mp3?v=1`;
}
