// The stages behind the second pass: one season each, with a car on the turntable; or what ten openings leave behind.
import { sleep } from '@/base/frames';
import { lookFrom } from '@/cars/owned/pageLooks';
import { PASSE2_SEASONS } from '@/progress/pass/passe2/passe2Seasons';
import { Passe2Stage } from '@/progress/pass/passe2/stage/Passe2Stage';
import { stageSeason } from '@/progress/pass/passe2/stage/stageAmbience';
import { installWorldBend } from '@/render/bend/installWorldBend';
import type { RenderTier } from '@/render/pixelRatio';
import type { Scene, SceneParams } from '../../scene';

/**
 * Keeps one full-page host and the latest Passe2Stage between showings, since the scene is
 * reusable and `show` may run again on the same page. `open` swaps the stage for one built from
 * the parameters. `show` first goes through the openings asked for, closing each and noting how
 * many stages are alive, then opens the one that stays, puts the car on it and measures it.
 */
let host: HTMLElement | undefined;
let stage: Passe2Stage | null = null;

async function open(params: SceneParams): Promise<Passe2Stage> {
  if (!host) {
    installWorldBend();
    host = document.createElement('div');
    host.style.cssText = 'position:fixed;inset:0;z-index:99;background:#000';
    document.body.append(host);
  }
  // The earlier stage goes before the next is created, so the two do not hold resources side by
  // side. After the loop of openings it has been disposed already, so `dispose` has to bear a
  // second call.
  stage?.dispose();
  const season = stageSeason(params.text('stage', 'gelo'));
  // Drops the first character and reads the rest as hexadecimal: '#ff8000' becomes 0xff8000.
  const main = Number.parseInt(PASSE2_SEASONS[season].colors.main.slice(1), 16);
  const options = { quality: params.text<RenderTier>('quality', 'medium'), calm: params.flag('calm'), photo: false };
  stage = await Passe2Stage.create(host, { ...options, stage: season, main });
  if (!stage) throw new Error('The stage did not open.');
  return stage;
}

export default {
  about: 'The second pass: stage (the season), quality, calm, model, paint, seconds, opens (how often first)',
  reusable: true,
  async show(params) {
    const left = [];
    for (let n = 0; n < params.number('opens', 0); n++) {
      (await open(params)).dispose();
      // Read straight after the disposal, so a steady number means that the openings do not pile
      // up.
      left.push(Passe2Stage.alive);
    }
    const shown = await open(params);
    const look = lookFrom({ model: params.text('model', 'falke12'), paint: params.text('paint', 'white') });
    await shown.showCar(look, JSON.stringify(look));
    await sleep(1000 * params.number('seconds', 0.5));
    // `left` appears in the answer only if openings were asked for.
    return { ...shown.measure(), ...(left.length > 0 && { left }) };
  },
} satisfies Scene;
