// The shop's pictures of looks: a car that wears the piece, or the light that it gives.
import { Color } from 'three';
import { UI_COLOURS } from '@/account/uiColours/uiColourTable';
import { cssColor } from '@/base/cssColor';
import { buildPlayerModel } from '@/cars/build/buildPlayerModel';
import { disposeCarModel } from '@/cars/build/disposeCarModel';
import { loadLookModules } from '@/cars/build/lookModules';
import { CAR_PACKS, PACK_MODELS } from '@/cars/catalogue/modelIds';
import { findById } from '@/cars/cosmetics/colorTable';
import { EVENT_PAINTS } from '@/cars/cosmetics/eventLooks';
import { LASER_RGB, LASERS, NEON_SPECIAL } from '@/cars/cosmetics/lights';
import { SPECIAL_PAINTS } from '@/cars/cosmetics/paints';
import { THEME_LASERS, THEME_NEONS, THEME_PAINTS, THEME_WHEEL_COLORS } from '@/cars/cosmetics/themeLines';
import { EXCL_TRAILS, PREMIUM_TRAILS, TRAILS } from '@/cars/cosmetics/trails';
import { RIM_STYLES, rimItem } from '@/cars/cosmetics/wheels';
import { GAPCAM_DEFAULT, GAPCAM_THEMES, TOW_COLORS } from '@/cars/look/accessoryCodes';
import type { CarLook } from '@/cars/look/carLook';
import { STRIPE_TYPES, stripeDefaults, writeStripes } from '@/cars/look/stripes';
import { lookFrom } from '@/cars/owned/pageLooks';
import { PART_BUNDLES, PART_SLOTS, type PartKey, partItemLooks } from '@/cars/parts/partSlots';
import { ensureTowStrap } from '@/cars/towStrap/towStrap';
import { fitGapcam, loadGapcamParts } from '@/cockpit/gapcam/gapcamDoor';
import { INTERIOR_PACK } from '@/cockpit/interior/interiorItems';
import { TRAIL_FILLS } from '@/garage/icons/trailStreak';
import { variantsOf } from '@/garage/preview/itemLooks';
import { NITRO_COLORS, NITRO_GLOW } from '@/render/exhaust/nitroColors';
import { makeCanvas } from '@/render/textures/canvasTextures';
import { takeLaunchSwitches } from '@/shell/launch/launchSwitches';
import { INTERIOR_TAKES } from './interiorPictures';
import { type PictureStudio, type View, wholeView } from './PictureStudio';
import { partPicture } from './partPictures';
import { SOUND_PICTURE_SIZE as SIZE } from './soundPictures';
import { wheelPicture } from './wheelPictures';

/**
 * Gathers, by shop item, the functions that make its pictures, and exports them by file path. Some
 * photograph a dressed car, a part, a wheel or a camera pole through the studio; others paint
 * trails, beams, flames or buttons straight onto a canvas. The table TAKES is filled as the module
 * loads, while the pictures themselves are made only when a take is called. Order matters there,
 * because a pack looks up its pieces at the moment it is added, so they must already be in the
 * table. At the end the item names become paths, 'int:charm:dice' turning into
 * 'shop/int-charm-dice'.
 */
type Take = (studio: PictureStudio) => HTMLCanvasElement | Promise<HTMLCanvasElement>;

const CAR = { model: 'kaze', paint: '#5b626c', wheels: 'silver', neon: 'off', stance: 'low' } as const;
const RIM_SIZE = 4;
const FRONT: View['from'] = [-0.85, 0.32, -1];
/** For what lies on the bonnet and the roof. */
const ABOVE: View['from'] = [-0.45, 0.95, -1];
const NOSE: View = { from: [0.4, 0.12, -1], at: [0, 0.45, -1.95], span: 2.15 };
/**
 * An entry is either a complete view or only a direction to look from. In the second case the
 * distance is found by fitting the whole car.
 */
const VIEWS: Readonly<Record<string, View | View['from']>> = {
  tow: NOSE,
  fx: [-1, 0.16, -0.2],
  decal: [-1, 0.16, -0.2],
  plate: { from: [-0.25, 0.12, 1], at: [0, 0.62, 2.15], span: 1.15 },
  'fx:dupla': ABOVE,
  'fx:sol': ABOVE,
  'fx:banner': ABOVE,
  'perso:fitax': NOSE,
  'perso:camber': [0.12, 0.05, 1],
  'perso:escada': [-0.8, 0.75, -1],
};

async function carPicture(
  studio: PictureStudio,
  item: string,
  given: Partial<CarLook> = {},
): Promise<HTMLCanvasElement> {
  const look = lookFrom({ ...CAR });
  // Later spreads win: the base look, then the patch of the item's first variant, then whatever
  // the caller gives.
  const worn = lookFrom({ ...look, ...variantsOf(item, look, 'Corvena')[0].patch, ...given });
  // Must finish before the car is built from this look.
  await loadLookModules(worn);
  // The sticker kit shows only while the server has it switched on.
  takeLaunchSwitches({ adesivos: true });
  const car = buildPlayerModel(worn, 'high');
  // Decals get ready after the car is built, and a car may have none. Photographing before this
  // wait could leave them out.
  await car.decals?.ready;
  if (worn.ts) ensureTowStrap(car, worn.ts, false);
  car.glow.visible = car.reflection.visible = false;
  // The most exact key wins: 'fx:sol' has its own view, another 'fx:' item takes the one for 'fx',
  // and a prefix without an entry, such as 'paint', gets FRONT.
  const view = VIEWS[item] ?? VIEWS[item.split(':')[0]] ?? FRONT;
  const picture = studio.photograph(car.group, Array.isArray(view) ? wholeView(car.group, view, SIZE) : view, SIZE);
  disposeCarModel(car);
  return picture;
}

/** The camera and the end of its pole, which on a whole car would be a thin line. */
async function gapcamPicture(studio: PictureStudio, skin: string | null): Promise<HTMLCanvasElement> {
  // The camera's parts have to be loaded before fitGapcam can put them on the car.
  await loadGapcamParts();
  const car = buildPlayerModel(lookFrom({ ...CAR }), 'low');
  const pole = fitGapcam(car, GAPCAM_DEFAULT, skin);
  if (!pole) throw new Error('There is no pole on the car');
  const { tip, dir } = pole.mount;
  // The tip is cloned because addScaledVector changes the vector it is called on. The view aims a
  // little back along the pole, so that the camera and the end of the pole are both in the
  // picture.
  const { x, y, z } = tip.clone().addScaledVector(dir, -0.08);
  // Taken off the car so that the studio sees the pole alone. The car was needed only to fit it.
  pole.root.removeFromParent();
  const picture = studio.photograph(pole.root, { from: [-0.9, 0.3, -0.75], at: [x, y + 0.045, z], span: 0.37 }, SIZE);
  disposeCarModel(car);
  return picture;
}

/**
 * The callback must finish its work synchronously, since the canvas is returned right after it.
 * Anything that has to be awaited is fetched before calling this.
 */
function drawn(draw: (brush: CanvasRenderingContext2D, width: number, height: number) => void): HTMLCanvasElement {
  const [canvas, brush] = makeCanvas(SIZE.width, SIZE.height);
  draw(brush, SIZE.width, SIZE.height);
  return canvas;
}

/** The colours of a gradient in a style sheet, evenly spread. */
const coloursOf = (fill: string) => fill.split(',').map((colour) => colour.trim().split(' ')[0]);

function streak(fill: string): HTMLCanvasElement {
  return drawn((brush, width, height) => {
    const colours = coloursOf(fill);
    const gradient = brush.createLinearGradient(0.04 * width, 0, 0.96 * width, 0);
    gradient.addColorStop(0, '#0000');
    // Position 0 is already taken by the transparent stop, so the colours start one step later:
    // five of them sit at 0.2, 0.4, 0.6, 0.8 and 1.
    for (const [nth, colour] of colours.entries()) gradient.addColorStop((nth + 1) / colours.length, colour);
    brush.fillStyle = gradient;
    // A shear that moves each point left by 0.3 of its y, which slants the ends of the bars. The
    // shift to the right makes up for it, and the gradient is slanted along with the shapes.
    brush.setTransform(1, 0, -0.3, 1, 0.14 * width, 0);
    // First a blurred, weaker pass as a halo, then the sharp bars over it.
    for (const [blurPx, alpha] of [
      [9, 0.8],
      [0, 1],
    ]) {
      Object.assign(brush, { filter: blurPx ? `blur(${blurPx}px)` : 'none', globalAlpha: alpha });
      for (const y of [0.34, 0.56]) brush.fillRect(0.04 * width, y * height, 0.86 * width, 0.1 * height);
    }
  });
}

/** Two beams from the headlamps, wider the further they reach. */
function beams(colours: readonly string[]): HTMLCanvasElement {
  return drawn((brush, width, height) => {
    // The wide, soft beam goes first and the narrow, crisper one on top.
    for (const [blurPx, spread] of [
      [9, 0.16],
      [2, 0.07],
    ]) {
      brush.filter = `blur(${blurPx}px)`;
      for (const [nth, y] of [0.34, 0.66].entries()) {
        const fill = brush.createLinearGradient(0.08 * width, 0, 0.95 * width, 0);
        // Dividing by the full count leaves position 1 free for the transparent end. Five colours
        // sit at 0 to 0.8, and a single one fades from the lamp outwards.
        for (const [place, colour] of colours.entries()) fill.addColorStop(place / colours.length, colour);
        fill.addColorStop(1, '#0000');
        brush.fillStyle = fill;
        brush.beginPath();
        brush.moveTo(0.08 * width, y * height);
        // The far end leans away from the middle, up for the first beam and down for the second.
        // In the soft pass the upper beam starts at 0.34 of the height and ends between 0.08 and
        // 0.40. Filling closes the triangle by itself.
        brush.lineTo(0.97 * width, (y + (nth ? 0.1 : -0.1) - spread) * height);
        brush.lineTo(0.97 * width, (y + (nth ? 0.1 : -0.1) + spread) * height);
        brush.fill();
        brush.fillStyle = '#fff';
        brush.beginPath();
        brush.arc(0.08 * width, y * height, (blurPx > 1 ? 0.05 : 0.03) * width, 0, 2 * Math.PI);
        brush.fill();
      }
    }
  });
}

const RAINBOW = ['#ff3d3d', '#ffd23f', '#3dff6a', '#33ccff', '#a040ff'];

function flame(colours: readonly string[]): HTMLCanvasElement {
  return drawn((brush, width, height) => {
    // Scale changes the length and thickness but not the starting point, so the tongues share one
    // root at the left.
    const tongue = (scale: number, fill: string | CanvasGradient, blurPx: number): void => {
      brush.filter = `blur(${blurPx}px)`;
      brush.fillStyle = fill;
      const [x, y, long, half] = [0.1 * width, 0.5 * height, 0.85 * width * scale, 0.25 * height * scale];
      brush.beginPath();
      brush.moveTo(x, y);
      // The upper edge runs from root to tip, and the next curve returns along its mirror image.
      // The control points near the root lie further out, which puts the belly of the flame there.
      brush.bezierCurveTo(x + 0.1 * long, y - 1.5 * half, x + 0.5 * long, y - half, x + long, y);
      brush.bezierCurveTo(x + 0.5 * long, y + half, x + 0.1 * long, y + 1.5 * half, x, y);
      brush.fill();
    };
    const fill = brush.createLinearGradient(0.1 * width, 0, 0.95 * width, 0);
    // The maximum avoids dividing zero by zero when there is one colour, which then lands at 0 and
    // fills the whole flame.
    for (const [nth, colour] of colours.entries()) fill.addColorStop(nth / Math.max(1, colours.length - 1), colour);
    // Painted from back to front: a soft halo, the body, and a half-length core of translucent
    // white.
    tongue(1, fill, 9);
    tongue(0.92, fill, 2);
    tongue(0.5, '#ffffffd0', 4);
  });
}

function nitroColours(id: string): string[] {
  const glow = NITRO_GLOW[id];
  if (id === 'rgb' || !glow) return RAINBOW;
  const colour = new Color(...glow);
  // Dividing by the largest channel brings it to 1 and keeps the hue: a glow of 4, 2, 1 becomes 1,
  // 0.5, 0.25. The maximum is read before the colour is changed, and it must be above zero.
  return [colour.multiplyScalar(1 / Math.max(...colour.toArray())).getStyle()];
}

/** A dark car over its own light. */
async function neonPicture(studio: PictureStudio, colours: readonly string[]): Promise<HTMLCanvasElement> {
  // The car is awaited first because the drawing callback cannot wait.
  const car = await carPicture(studio, 'paint:black');
  return drawn((brush, width, height) => {
    const fill = brush.createLinearGradient(0.1 * width, 0, 0.9 * width, 0);
    for (const [nth, colour] of colours.entries()) fill.addColorStop(nth / Math.max(1, colours.length - 1), colour);
    brush.fillStyle = fill;
    for (const [blurPx, grown] of [
      [14, 1.05],
      [6, 0.9],
    ]) {
      brush.filter = `blur(${blurPx}px)`;
      brush.beginPath();
      brush.ellipse(0.5 * width, 0.72 * height, 0.44 * width * grown, 0.13 * height * grown, 0, 0, 2 * Math.PI);
      brush.fill();
    }
    // Without this the car would be drawn with the last blur. It goes on top, so the light shows
    // only where the car's picture is transparent.
    brush.filter = 'none';
    brush.drawImage(car, 0, 0);
  });
}

/** A button of the interface, as it looks in this colour. */
function interfaceColour(accents: readonly string[]): HTMLCanvasElement {
  return drawn((brush, width, height) => {
    for (const [nth, accent] of accents.entries()) {
      const [w, h] = [0.62 * width, 0.34 * height];
      // The offsets are centred on the middle button. Four accents shift by -15, -5, 5 and 15
      // across and by -18, -6, 6 and 18 down, and a single one stays in place. Later buttons cover
      // earlier ones.
      const x = 0.19 * width + 10 * (nth - (accents.length - 1) / 2);
      const y = 0.33 * height + 12 * (nth - (accents.length - 1) / 2);
      brush.fillStyle = accent;
      brush.beginPath();
      brush.roundRect(x, y, w, h, 9);
      brush.fill();
      Object.assign(brush, { strokeStyle: '#ffffffdb', lineWidth: 2 });
      brush.beginPath();
      brush.roundRect(x + 4, y + 4, w - 8, h - 8, 6);
      brush.stroke();
    }
  });
}

/** Three pieces of a pack, one before the other. */
function fanOf(takes: readonly Take[]): Take {
  return async (studio) => {
    const pictures: HTMLCanvasElement[] = [];
    // One after the other, so that two takes of a pack never use the shared studio at the same
    // time.
    for (const take of takes) pictures.push(await take(studio));
    return drawn((brush, width, height) => {
      const places = [
        [0.27, 0.36, 0.62],
        [0.73, 0.36, 0.62],
        [0.5, 0.62, 0.72],
      ];
      for (const [nth, picture] of pictures.entries()) {
        // There are three places, so a fan must not be given more than three takes. The last is
        // drawn in front, lower and larger than the two behind it.
        const [x, y, share] = places[nth];
        // The smaller of the two ratios makes the picture fit its share of both width and height
        // without distortion.
        const scale = Math.min((share * width) / picture.width, (share * height) / picture.height);
        const [w, h] = [picture.width * scale, picture.height * scale];
        brush.drawImage(picture, x * width - w / 2, y * height - h / 2, w, h);
      }
    });
  };
}

/** By item. */
const TAKES = new Map<string, Take>();

function partTake(item: string): Take {
  // The first entry of the item's first look gives the slot and the option. This is read as the
  // table is filled, so a part item without a look would stop the module from loading.
  const [slot, option] = Object.entries(partItemLooks(item)?.[0].look ?? {})[0];
  return (studio) => partPicture(studio, slot as PartKey, String(option));
}

for (const { item } of PART_SLOTS.flatMap(({ options }) => options)) if (item) TAKES.set(item, partTake(item));
for (const { id } of RIM_STYLES) {
  const item = rimItem(id);
  if (item) TAKES.set(item, (studio) => wheelPicture(studio, id, RIM_SIZE));
}
/**
 * Only the first three pieces count. One that has no take yet is dropped and not replaced by a
 * fourth, so call this after the pieces have been added.
 */
const packOf = (item: string, pieces: readonly string[]) =>
  TAKES.set(item, fanOf(pieces.slice(0, 3).flatMap((piece) => TAKES.get(piece) ?? [])));
for (const [bundle, pieces] of Object.entries(PART_BUNDLES)) packOf(bundle, pieces);
packOf('parts:all', ['wing:swan', 'exhaust:quad', 'bumper:jdm']);
packOf('rims:all', ['rim:star5', 'rim:blade', 'rim:mesh3']);

/** Nobody can buy these, but the ranked duel shows what it gives. */
const RANKED_PAINTS = EVENT_PAINTS.filter(({ excl }) => excl);
for (const { item = '' } of [...SPECIAL_PAINTS, ...THEME_PAINTS, ...RANKED_PAINTS]) {
  TAKES.set(item, (studio) => carPicture(studio, item));
}
for (const { item, hex } of THEME_WHEEL_COLORS) {
  TAKES.set(item, (studio) => wheelPicture(studio, 'star5', RIM_SIZE, hex));
}
for (const { item = '', hex, id } of [...NEON_SPECIAL, ...THEME_NEONS]) {
  // Only the id 'rgb' gets the whole rainbow; the others glow in their single colour.
  TAKES.set(item, (studio) => neonPicture(studio, id === 'rgb' ? RAINBOW : [cssColor(hex)]));
}
TAKES.set('pack:visual', fanOf(['paint:rgb', 'paint:chrome2', 'neon:rgb'].flatMap((piece) => TAKES.get(piece) ?? [])));
for (const { id } of [...TRAILS, ...EXCL_TRAILS, ...PREMIUM_TRAILS]) {
  TAKES.set(`trail:${id}`, () => streak(TRAIL_FILLS[id]));
}
// Has to follow the loop above, which adds the trails it shows.
packOf('trails:all', ['trail:neon', 'trail:redbolt', 'trail:rainbow']);
for (const { item, hex } of THEME_LASERS) TAKES.set(item, () => beams([cssColor(hex)]));
TAKES.set(LASER_RGB.item, () => beams(RAINBOW));
// Shows two beams' worth of lasers in one gradient, red near the lamp and violet further out.
TAKES.set('laser:farol', () =>
  beams([cssColor(findById(LASERS, 'red')?.hex ?? 0), cssColor(findById(LASERS, 'violet')?.hex ?? 0)]),
);
for (const { item, id } of NITRO_COLORS) if (item) TAKES.set(item, () => flame(nitroColours(id)));
TAKES.set('acc:gapcam', (studio) => gapcamPicture(studio, null));
for (const { item, code } of GAPCAM_THEMES) TAKES.set(item, (studio) => gapcamPicture(studio, code));
for (const { item } of TOW_COLORS) if (item) TAKES.set(item, (studio) => carPicture(studio, item));
for (const { item, code } of STRIPE_TYPES) {
  const stripes = writeStripes({ layers: [stripeDefaults(code)], text: '' });
  // The stripes go in as the given look, which is laid over the item's own patch, so each type is
  // shown with its default layer.
  TAKES.set(item, (studio) => carPicture(studio, item, stripes));
}
packOf('fx:jdm', ['fx:dupla', 'fx:rasgada', 'fx:sol']);
for (const item of ['perso:fitax', 'perso:escada', 'perso:camber', 'plate:custom', 'decal:tovan01', 'kit:premium']) {
  TAKES.set(item, (studio) => carPicture(studio, item));
}
for (const { item, accent } of UI_COLOURS) if (item) TAKES.set(item, () => interfaceColour([accent]));
// The second to the fifth colours, as four staggered buttons.
TAKES.set('ui:all', () => interfaceColour(UI_COLOURS.slice(1, 5).map(({ accent }) => accent)));
for (const [pack, { item }] of Object.entries(CAR_PACKS)) {
  const [model] = PACK_MODELS[pack as keyof typeof PACK_MODELS];
  // A pack is stored under its own item but pictured by its first model. 'car' has no entry in
  // VIEWS, so it is seen from FRONT.
  TAKES.set(item, (studio) => carPicture(studio, `car:${model}`));
}
// Copied before the interior pack is put together, since that pack looks its pieces up in TAKES.
for (const [item, take] of INTERIOR_TAKES) TAKES.set(item, take);
packOf(INTERIOR_PACK, ['int:wheel:hyper', 'int:mat:quilted', 'int:charm:dice']);
// Shows the first three car packs, whose takes the loop over CAR_PACKS has added by now.
packOf(
  'cars:all',
  Object.values(CAR_PACKS).map(({ item }) => item),
);

/** By the file's path under public/, without its ending. */
export const SHOP_TAKES = new Map(
  [...TAKES].map(([item, take]) => [`shop/${item.replaceAll(':', '-')}`, take] as const),
);
