/** The named sets of the shop: whoever owns every item of one earns a colour that is sold nowhere. */
import { numbered } from '@/base/numberedText';
import { TRAILS } from './trails';

/**
 * One set as the shop shows it. The rows below are plain data, so a mistyped item or bonus still
 * compiles; check both against the tables that define them.
 */
export interface LookSet {
  /**
   * The three theme sets use the name of their theme line as id. The bonus cannot be worked out
   * from it: `rua` earns `neon:col_sodio` and `cromo` earns `paint:col_champanhe`.
   */
  readonly id: string;
  readonly name: string;
  /**
   * Shown to the player. Where a text counts something, take the number from the list itself, as
   * `prisma` does with the length of `TRAILS`, now 8.
   */
  readonly description: string;
  /**
   * Full item strings, kind and id, all of which must be owned. A bundle counts as one item:
   * `trails:all` stands for itself, not for the eight single trails. Some theme pieces are not
   * named after their line, such as `trail:toxic` and `trail:storm`, and need the same spelling
   * here as in the exceptions of the theme lines.
   */
  readonly items: readonly string[];
  /**
   * The item of a collection look among the event paints and neons. Its prefix says which table
   * holds it, so `neon:col_toquio` must have a row `col_toquio` among the neons. A new set needs
   * such a row as well.
   */
  readonly bonus: string;
  /** The set is a whole theme line. */
  readonly theme?: boolean;
}

// biome-ignore format: the items of a set stay on one or two rows
export const LOOK_SETS: readonly LookSet[] = [
  {
    id: 'toquio',
    name: 'Tóquio Neon',
    description: 'Noite japonesa: neon trocando de cor, asa alta e kit largo.',
    items: ['neon:rgb', 'rim:mesh3', 'wing:swan', 'bumper:jdm', 'skirt:kit'],
    bonus: 'neon:col_toquio',
  },
  {
    id: 'furtivo',
    name: 'Modo Furtivo',
    description: 'Preto fosco, laser no farol e nada de brilho sobrando.',
    items: ['paint:matte', 'laser:farol', 'rim:blade', 'wing:active', 'exhaust:big'],
    bonus: 'neon:col_furtivo',
  },
  {
    id: 'prisma',
    name: 'Prisma',
    description: numbered('Todas as cores de uma vez: RGB, camaleão e os {n} rastros.', TRAILS.length),
    items: ['paint:rgb', 'paint:chameleon', 'trails:all', 'rim:split10'],
    bonus: 'paint:col_prisma',
  },
  {
    id: 'pista',
    name: 'Dia de Pista',
    description: 'Asa de sedã de pista, lip com friso e quatro saídas.',
    items: ['wing:sedan', 'bumper:lipline', 'exhaust:quad', 'rim:star5', 'paint:chrome'],
    bonus: 'paint:col_pista',
  },
  {
    id: 'cromo',
    name: 'Cromo Clássico',
    description: 'Prata espelhada, retrovisor redondo e roda de aço.',
    items: ['paint:chrome2', 'mirror:chrome', 'rim:steelie', 'exhaust:oval'],
    bonus: 'paint:col_champanhe',
  },
  {
    id: 'rua',
    name: 'Rua Antiga',
    description: 'Placa sua, tala funda e escape curto no capô.',
    items: ['plate:custom', 'rim:deep3', 'exhaust:hoodmini', 'wing:roof2'],
    bonus: 'neon:col_sodio',
  },
  {
    id: 'sakura',
    name: 'Sakura',
    description:
      'Rosa perolado, pétalas de cerejeira no rastro, no neon, no nitro, no escape, no laser e na fita, e o galho florido na lataria.',
    items: [
      'paint:sakura', 'neon:sakura', 'wcol:rosaouro', 'nitro:sakura', 'fogo:sakura',
      'fx:galho', 'trail:sakura', 'tow:sakura', 'laser:sakura', 'gct:sakura',
    ],
    bonus: 'paint:col_sakura_noite',
    theme: true,
  },
  {
    id: 'toxico',
    name: 'Tóxico',
    description:
      'Verde ácido pulsando, bolhas no nitro, no escape e no neon, poças e respingos escorrendo no asfalto, laser e fita brilhando.',
    items: [
      'paint:toxico', 'neon:toxico', 'wcol:acido', 'nitro:toxico', 'fogo:toxico',
      'fx:respingo', 'trail:toxic', 'tow:toxico', 'laser:toxico', 'gct:toxico',
    ],
    bonus: 'paint:col_radioativo',
    theme: true,
  },
  {
    id: 'tempestade',
    name: 'Tempestade',
    description:
      'Céu de tempestade com relâmpagos azuis na lataria, raios no rastro, no neon, no laser e na fita, faíscas elétricas no nitro e no escape.',
    items: [
      'paint:tempestade', 'neon:tempestade', 'wcol:eletrico', 'nitro:tempestade', 'fogo:tempestade',
      'fx:raio', 'trail:storm', 'tow:tempestade', 'laser:tempestade', 'gct:tempestade',
    ],
    bonus: 'paint:col_supercelula',
    theme: true,
  },
];
