/** The still picture of the map around the current fase, for the card of the modes screen. */
import { nextFrame } from '@/base/frames';
import { textHash31 } from '@/base/hashes';
import { onIdle } from '@/shell/idleTasks';
import type { CarreiraEstado } from '../../careerRecords';
import type { CareerPicture } from '../../careerState';
import { build, CarreiraMap3d, dispose } from '../../map/CarreiraMap3d';
import { shot } from '../../map/mapCamera';
import { loadCar } from '../../map/mapCar';
import type { CareerMapHost } from './CareerMapHost';
import { mapChapters } from './mapNodes';
import { cardNode, cardWindow, currentIndex, estrelasWon } from './roadNodes';

/** Changes with the look of the map, so that older pictures are made anew. */
const MAP_VERSION = 'mvkme78k';
const PICTURE = { width: 980, lowWidth: 640, ratio: 2.8, type: 'image/jpeg', quality: 0.82 } as const;
/** Only these fases around the current one get their scenery. */
const NEAR = { before: 5, after: 9 } as const;
const PAUSE_MS = { idleAtMost: 1500, withoutIdleCallback: 60 } as const;

export function pictureKey(view: CarreiraEstado, { look, isLow }: CareerMapHost): string {
  const car = textHash31(JSON.stringify(look)).toString(36);
  return [view.atual, estrelasWon(view), car, Number(isLow), MAP_VERSION].join('|');
}

/** Builds a map in idle time for this one picture. `isWanted` ends the work early. */
export async function pictureInIdleTime(
  host: CareerMapHost,
  view: CarreiraEstado,
  isWanted: () => boolean,
): Promise<CareerPicture | null> {
  const current = currentIndex(view);
  const map = new CarreiraMap3d({
    chapters: mapChapters(view),
    low: false,
    calm: true,
    look: host.look,
    atual: current,
    vista: current,
    prepare: (object) => host.compile(object, map.camera, map.scene),
    near: { i0: current - NEAR.before, i1: current + NEAR.after },
    sliced: true,
  });
  try {
    await build(map, async () => {
      if (isWanted()) await idle();
      // What is left of the map is never built.
      else dispose(map);
    });
    if (isWanted()) await host.compile(map.scene, map.camera);
    if (isWanted()) await loadCar(map);
    return isWanted() ? await takePicture(host, map, view) : null;
  } finally {
    dispose(map);
  }
}

const idle = (): Promise<void> =>
  new Promise<void>((wake) => onIdle(() => wake(), PAUSE_MS.idleAtMost, PAUSE_MS.withoutIdleCallback)).then(nextFrame);

/** Null when it could not be drawn or encoded: the card then keeps its drawn road. */
export async function takePicture(
  host: CareerMapHost,
  map: CarreiraMap3d,
  view: CarreiraEstado,
): Promise<CareerPicture | null> {
  const key = pictureKey(view, host);
  const nodes = cardWindow(view);
  const width = host.isLow ? PICTURE.lowWidth : PICTURE.width;
  const height = Math.round(width / PICTURE.ratio);
  const fases = { current: currentIndex(view), first: nodes[0].index, last: nodes[nodes.length - 1].index };
  const picture = await host.snap((engine, tile) => shot(map, engine, tile, fases), width, height);
  const url = picture && (await encode(picture.canvas));
  if (!url) return null;
  const round = (share: number) => Number(share.toFixed(4));
  const pts = picture.data.flatMap(({ i, x, y }) => {
    const node = nodes.find(({ index }) => index === i);
    return node ? [{ ...cardNode(node), x: round(x), y: round(y) }] : [];
  });
  return { k: key, url, a: width / height, pts };
}

async function encode(canvas: HTMLCanvasElement): Promise<string | null> {
  const blob = await new Promise<Blob | null>((done) => canvas.toBlob(done, PICTURE.type, PICTURE.quality));
  if (!blob) return null;
  return new Promise((done) => {
    const reader = new FileReader();
    reader.onload = () => done(String(reader.result).startsWith('data:image/') ? String(reader.result) : null);
    reader.onerror = () => done(null);
    reader.readAsDataURL(blob);
  });
}
