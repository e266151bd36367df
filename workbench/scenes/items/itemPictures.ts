// The pictures of items, rendered from the game's own shapes. They are laid on a sheet, and offered as the files that
// `scripts/pictures/renderItems.ts` puts into public/.
import { loadSimplifier } from '@/cars/geometry/meshSimplifier';
import { KIT_SLOT, SOUND_KITS } from '@/cars/look/soundKits';
import type { PartKey } from '@/cars/parts/partSlots';
import { ICON3D_IDS } from '@/garage/icons/icon3d';
import { flamePicture } from '../../pictures/flamePictures';
import { giftPicture } from '../../pictures/giftPicture';
import { PictureStudio, resized } from '../../pictures/PictureStudio';
import { partPicture } from '../../pictures/partPictures';
import { rewardPicture } from '../../pictures/rewardPictures';
import { SHOP_TAKES } from '../../pictures/shopPictures';
import { SOUND_SUBJECTS, soundPartPicture } from '../../pictures/soundPictures';
import { STAGE_TAKES } from '../../pictures/stagePictures';
import { wheelPicture } from '../../pictures/wheelPictures';
import { offerPicture } from '../../remote';
import type { Scene } from '../../scene';
import { stageCanvas } from '../../stage';

const WEBP_QUALITY = 0.72;
const SHEET = { ground: '#26282b', cellWidth: 196, cellHeight: 148 } as const;
const SHOWN_RIM = { size: 4, style: 'rally' } as const;

/**
 * A picture that is still to be made: nothing is rendered until the scene passes in its studio. It
 * may finish later, so callers have to await it.
 */
type Take = (studio: PictureStudio) => HTMLCanvasElement | Promise<HTMLCanvasElement>;

/**
 * Reads the kind and up to two arguments from an id split at its hyphens. So rim-blade draws the
 * style blade at size 4, and rimsize-2 draws the style rally at size 2. Any other kind is taken
 * for a part, with its key second and its code third.
 */
function iconTake(id: string): Take {
  const [kind, a, b] = id.split('-');
  if (kind === 'item') return (studio) => rewardPicture(studio, a);
  if (kind === 'rim') return (studio) => wheelPicture(studio, a, SHOWN_RIM.size);
  if (kind === 'rimsize') return (studio) => wheelPicture(studio, SHOWN_RIM.style, Number(a));
  return (studio) => partPicture(studio, a as PartKey, b);
}

/** By the file's path under public/, without its ending. */
const TAKES = new Map<string, Take>();
for (const id of ICON3D_IDS) TAKES.set(`ico3d/${id}`, iconTake(id));
for (const [id, subject] of Object.entries(SOUND_SUBJECTS)) {
  TAKES.set(`shop/${id}`, (studio) => soundPartPicture(studio, subject));
}
for (const { slot, item, code } of SOUND_KITS) {
  // Kits for other slots get no picture here. The colon of an item is turned into a hyphen for the
  // path, and only the first one, since replace with a plain string stops there.
  if (slot === KIT_SLOT.flame) TAKES.set(`shop/${item.replace(':', '-')}`, (studio) => flamePicture(studio, code));
}

// These come after the entries above, so a path that occurs twice ends up with the take set last,
// though it keeps its earlier place in the order.
for (const [path, take] of [...SHOP_TAKES, ...STAGE_TAKES]) TAKES.set(path, take);
TAKES.set('shop/gift-roleta', giftPicture);

/** An icon or a pile of gems is rendered for dense screens, and halved for the others. */
function offerFiles(path: string, picture: HTMLCanvasElement): void {
  const isHalved = path.startsWith('ico3d/') || path.includes('gempack');
  offerPicture(`${path}${isHalved ? '@2x' : ''}.webp`, picture, WEBP_QUALITY);
  const half = { width: picture.width / 2, height: picture.height / 2 };
  if (isHalved) offerPicture(`${path}.webp`, resized(picture, half), WEBP_QUALITY);
}

export default {
  about: 'The pictures of everything that is sold: only (pieces of their paths), files (offer them)',
  async show(params) {
    await loadSimplifier();
    const studio = new PictureStudio();
    const sheet = stageCanvas().getContext('2d') as CanvasRenderingContext2D;
    sheet.fillStyle = SHEET.ground;
    sheet.fillRect(0, 0, innerWidth, innerHeight);
    // Only whole cells count. A window 1000 wide has five columns, so picture 7 goes to column 2
    // of row 1, at 392 by 148.
    const columns = Math.floor(innerWidth / SHEET.cellWidth);
    const wanted = params.text('only', '').split(',');
    // The pieces are alternatives: gift,rimsize keeps each path that contains either of them. A
    // blank piece is contained in every path and so keeps them all.
    const takes = [...TAKES].filter(([path]) => wanted.some((piece) => path.includes(piece)));
    for (const [nth, [path, take]] of takes.entries()) {
      // The takes run one after another because they share a studio, and each picture is copied to
      // the sheet before the next take begins.
      const picture = await take(studio);
      sheet.drawImage(picture, SHEET.cellWidth * (nth % columns), SHEET.cellHeight * Math.floor(nth / columns));
      if (params.flag('files')) offerFiles(path, picture);
    }
    return { pictures: takes.length };
  },
} satisfies Scene;
