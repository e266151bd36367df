/** Tells the resolution governor when the scene is unusually heavy, so that a shower does not cost sharpness for good. */
import type { Game } from '@/core/Game';
import { adaptHeavy, adaptRestore } from '@/render/quality/governor/adaptation';

/** Between the two the rain is coming or going. */
const RAIN = { heavyAbove: 0.3, overBelow: 0.1 } as const;

export function noteHeavyLoad({ weather, heli, graphics, renderer }: Game): void {
  const heavy = weather.rainK > RAIN.heavyAbove || heli?.busy === true;
  const over = !heavy && weather.rainK < RAIN.overBelow;
  adaptHeavy(renderer, !over);
  if (over && graphics.heavyWas) adaptRestore(renderer, 'fim da chuva/helicóptero', true);
  if (heavy || over) graphics.heavyWas = heavy;
}
