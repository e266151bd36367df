// The pictures of body parts: each on the same grey car, in a colour that stands out, and seen from close by.
import { DoubleSide, MeshBasicMaterial } from 'three';
import { buildPlayerModel } from '@/cars/build/buildPlayerModel';
import type { BuiltCar } from '@/cars/build/builtCar';
import { disposeCarModel } from '@/cars/build/disposeCarModel';
import type { CarLook } from '@/cars/look/carLook';
import { lookFrom } from '@/cars/owned/pageLooks';
import type { PartKey } from '@/cars/parts/partSlots';
import { FULL_SIDES, PipeTips } from '@/render/exhaust/pipeTips';
import { makeCanvas } from '@/render/textures/canvasTextures';
import type { PictureStudio, View } from './PictureStudio';

/**
 * Photographs one body part on a grey car that is otherwise plain. partPicture lays the option
 * and, where the slot has a colour of its own, a bright orange over the base look, builds the car,
 * adds tips to its pipes and picks a close view. The car is disposed of once it has been
 * photographed, and fadedOut then softens the edges of the resulting canvas.
 */
const SIZE = { width: 168, height: 112 };
const CAR = { model: 'kaze', paint: '#4d535c', wheels: 'graphite', neon: 'off', wing: 'none', plates: 'off' } as const;
const STANDS_OUT = '#ff8400';
/** Shares of the width and of the height over which the car fades out towards the edges. */
const FADE = { across: 0.12, down: 0.12 } as const;

/**
 * Unlit and not tone mapped, so the mouths show the plain orange whatever the studio's lighting.
 * One material is shared by the exhaust pictures.
 */
const HOT_MOUTH = new MeshBasicMaterial({ color: STANDS_OUT, side: DoubleSide, toneMapped: false });

/**
 * A slot that is missing here, such as exhaust or plates, adds no colour to the look.
 */
const PAINTED_ZONES: Partial<Record<PartKey, keyof CarLook>> = {
  wing: 'wingColor',
  bumperF: 'bumperFColor',
  bumperR: 'bumperRColor',
  skirts: 'skirtColor',
  hood: 'hoodColor',
  mirrors: 'mirrorColor',
};

const HOOD: View = { from: [0.75, 0.55, -1], at: [0, 0.85, -1.3], span: 2.2 };
const ROOF: View = { from: [-1, 0.2, 0.9], at: [0, 1.15, 0.75], span: 1.6 };
const HOOD_PIPES: View = { from: [1, 0.6, 0.15], at: [0.1, 0.95, -1.0], span: 1.3 };

/** By slot, or by slot and option where the option sits elsewhere on the car. */
const VIEWS: Readonly<Record<string, View>> = {
  wing: { from: [-0.8, 0.3, 1], at: [0, 1.08, 1.85], span: 2.1 },
  'wing-roof': ROOF,
  'wing-roof2': ROOF,
  bumperF: { from: [0.4, 0.12, -1], at: [0, 0.45, -1.95], span: 2.15 },
  bumperR: { from: [-0.4, 0.05, 1], at: [0, 0.5, 1.95], span: 2.15 },
  skirts: { from: [1, 0.15, -0.75], at: [0.85, 0.42, -0.1], span: 1.9 },
  exhaust: { from: [0.12, 0.03, 1], at: [0, 0.48, 2.1], span: 1.85 },
  'exhaust-hood': HOOD_PIPES,
  'exhaust-hoodmini': HOOD_PIPES,
  hood: HOOD,
  mirrors: { from: [1, 0.3, -1.1], at: [0.92, 0.95, -0.5], span: 0.5 },
  plates: { from: [-0.25, 0.12, 1], at: [0, 0.62, 2.15], span: 1.15 },
};

/**
 * Aims at the first pipe, from the side of the car it is on: a pipe at x = -0.9 is seen from x =
 * -1. The car must have at least one pipe.
 */
function sidePipeView({ pipes: [{ x, y, z }] }: BuiltCar): View {
  return { from: [Math.sign(x), 0.15, 0.3], at: [x, y + 0.08, z], span: 1 };
}

function fadedOut(picture: HTMLCanvasElement): HTMLCanvasElement {
  const { width, height } = picture;
  const [canvas, brush] = makeCanvas(width, height);
  brush.drawImage(picture, 0, 0);
  // From here on, painting only multiplies the alpha of what is already drawn. The two passes
  // therefore combine, and the corners fade in both directions.
  brush.globalCompositeOperation = 'destination-in';
  for (const [x, y, share] of [
    [width, 0, FADE.across],
    [0, height, FADE.down],
  ]) {
    const fade = brush.createLinearGradient(0, 0, x, y);
    // For a share of 0.12 the stops are clear at 0, opaque at 0.12 and 0.88, and clear again at 1.
    // On a picture 168 wide that fades about 20 pixels at either side.
    for (const edge of [0, 1]) {
      fade.addColorStop(edge, '#0000');
      fade.addColorStop(Math.abs(edge - share), '#000');
    }
    brush.fillStyle = fade;
    brush.fillRect(0, 0, width, height);
  }
  return canvas;
}

export function partPicture(studio: PictureStudio, slot: PartKey, option: string): HTMLCanvasElement {
  const zone = PAINTED_ZONES[slot];
  // The option comes after CAR in the spread, so it replaces defaults such as wing: 'none'.
  const car = buildPlayerModel(lookFrom({ ...CAR, [slot]: option, ...(zone && { [zone]: STANDS_OUT }) }), 'high');
  const tips = new PipeTips(car.pipes, FULL_SIDES);
  if (slot === 'exhaust') tips.mouths.material = HOT_MOUTH;
  car.group.add(tips.group);
  car.glow.visible = car.reflection.visible = false;
  // The option 'side' needs a view worked out from the built car. Others try slot and option
  // first, then the slot alone: exhaust with 'hood' finds 'exhaust-hood', while exhaust with
  // 'quad' falls back on 'exhaust'.
  const view = option === 'side' ? sidePipeView(car) : (VIEWS[`${slot}-${option}`] ?? VIEWS[slot]);
  const picture = studio.photograph(car.group, view, SIZE);
  disposeCarModel(car);
  return fadedOut(picture);
}
