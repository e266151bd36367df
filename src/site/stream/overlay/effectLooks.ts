/** What viewers can set off in a streamer's race, as it is told of: on the overlay, and by the game itself. */
import type { OverlayAlert } from '@/site/stream/streamProtocol';

type Look = Pick<OverlayAlert, 'a' | 'b' | 'what'>;

export const EFFECT_LOOKS = Object.freeze({
  galaxia: { a: '#8b3dff', b: '#3dc8ff', what: 'desligou o céu e ligou o universo' },
  policia: { a: '#ff3b5c', b: '#3d6bff', what: 'dedurou você pra polícia' },
  viewer: { a: '#f3c552', b: '#8b3dff', what: 'pegou o carro do pai e veio' },
  heli: { a: '#3dc8ff', b: '#e8f6ff', what: 'pagou o voo da Águia 1' },
  'rastro-neon': { a: '#ff4fd8', b: '#3dc8ff', what: 'tunou seu carro: rastro neon' },
  fogos: { a: '#f3c552', b: '#ff4fd8', what: 'estourou a festa' },
} satisfies Record<string, Look>);

export type StreamEffect = keyof typeof EFFECT_LOOKS;

/** The live's one goal. `closedBy` is the viewer who filled it. */
export const FESTIVAL = { id: 'festival', name: 'Festival de fogos' } as const;

export function festivalAlert(closedBy: string): Omit<OverlayAlert, 'k'> {
  const what = `${FESTIVAL.name}: a pista virou festa. Fechou: ${closedBy}`;
  return { key: 'meta', a: '#f3c552', b: '#ff9a3d', who: 'Meta completa', what, badge: '', tier: 0, big: true };
}
