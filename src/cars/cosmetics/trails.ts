/** The trails that a car can leave behind it, as the garage and the shop list them. */
import { findById } from './colorTable';

/**
 * The same shape serves trails that are sold and trails that are won; which list a trail stands in
 * makes the difference.
 */
export interface Trail {
  readonly id: string;
  readonly name: string;
  readonly description: string;
  readonly item: string;
}

/**
 * Derives the item from the id, as in `trail:ghost`, so the two cannot drift apart.
 */
const trail = (id: string, name: string, description: string): Trail => ({
  id,
  name,
  description,
  item: `trail:${id}`,
});

/** Sold one by one, and all together as `trails:all`. */
export const TRAILS: readonly Trail[] = [
  trail('neon', 'Neon Roxo', 'Duas linhas luminosas seguindo os pneus.'),
  trail('blueflame', 'Chama Azul', 'Fogo azul saindo do escapamento quando usa o nitro.'),
  trail('goldspark', 'Faísca Dourada', 'Faíscas ao passar raspando em outro carro.'),
  trail('ghost', 'Fantasma', 'Silhuetas transparentes do seu carro ficando para trás.'),
  trail('redbolt', 'Raio Vermelho', 'Arcos elétricos pulando entre as marcas dos pneus.'),
  trail('heat', 'Asfalto Quente', 'Ondulação de calor atrás do carro; aparece ao acelerar.'),
  trail('glitch', 'Glitch', 'Rastro que falha e muda de lugar por alguns instantes.'),
  trail('rainbow', 'Arco-íris Caótico', 'Colorido e exagerado. Sem vergonha nenhuma.'),
];

/** Prizes. */
export const EXCL_TRAILS: readonly Trail[] = [
  trail(
    'rks1_chall',
    'Challenger S1',
    'Faixas com as cores da tag CHALLENGER S1 correndo para trás, com faíscas. Só para quem foi Challenger na S1.',
  ),
];

/** In no bundle, and not part of VIP. */
export const PREMIUM_TRAILS: readonly Trail[] = [
  trail('sakura', 'Sakura', 'Pétalas de cerejeira rodopiando atrás do carro e forrando o asfalto.'),
  trail('storm', 'Tempestade', 'Raios azuis saindo da traseira e caindo no asfalto, com faíscas elétricas.'),
  trail('smoke', 'Fumaça Colorida', 'Nuvens de fumaça colorida que ficam no ar depois que você passa.'),
  trail('lightwall', 'Muro de Luz', 'Paredes de luz saindo dos pneus de trás; no nitro mudam de cor.'),
  trail(
    'toxic',
    'Ácido Tóxico',
    'Poças de ácido verde pulsando no asfalto, bolhas que sobem e estouram e respingos escorrendo.',
  ),
];

/**
 * Every choice in one list, with `off` first, which is no trail and has no item. Lookups go by id
 * alone, so an id must be unique across all three lists.
 */
const TRAIL_NAMES = [{ id: 'off', name: 'Desligado' }, ...TRAILS, ...EXCL_TRAILS, ...PREMIUM_TRAILS];

/**
 * Includes `off`, so it holds every id that has a name, not only real trails.
 */
export const TRAIL_IDS: readonly string[] = TRAIL_NAMES.map((entry) => entry.id);

/**
 * Gives null for an unknown id only; `off` has a name too, 'Desligado'.
 */
export function trailName(id: string): string | null {
  return findById(TRAIL_NAMES, id)?.name ?? null;
}

/**
 * Null does not mean that the trail is unknown: `ghost` and `rks1_chall` exist, but are not
 * premium.
 */
export function premiumTrail(id: string): Trail | null {
  return findById(PREMIUM_TRAILS, id);
}
