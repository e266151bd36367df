/** What stands behind the avenue's pavements: a landmark, a lot kept empty beside one, or a row of mixed buildings. */
import { MID_Z } from '@/road/chunk/roadShapes';
import { lineUp } from '@/road/pieces/buildings';
import { addBroadleafTree, addShopBuilding } from '@/road/pieces/pieceScenery';
import { withAmbiente } from '@/scenery/ambiente';
import { FACE_TOP, FACES_SIDES } from '@/scenery/chunk/sizedBox';
import { addPosto, addResidence, addShopping, addStoreBlock, addTeatro } from '@/scenery/city/cityBuildings';
import { CITY_SHOPS } from '@/scenery/city/citySignAtlas';
import { addFencedLawn, addLedBoard, addLedTower, addPalm, addRailWall } from '@/scenery/city/cityStreetPieces';
import { storefrontRow } from '@/scenery/city/StreetKit';
import { CHUNK_LENGTH, type Range, type Side } from '@/track/routeModel';
import type { AvenueSite } from './avenueSite';

/** One lot of a row: `x` from the road's centre to its front, `length` along the road about `z`. */
interface RowLot {
  side: Side;
  x: number;
  z: number;
  length: number;
}

/**
 * The values are handed whole to lineUp, which takes the site's own draw, so a row's lot lengths
 * come from the same keyed sequence as everything else on the chunk.
 */
const ROW = { length: [14, 24], shortest: 7, alley: [1.5, 5], lastStartZ: -43 } as const;
/** One draw picks what a lot holds: the first kind whose number it stays below. */
const LOT_BELOW = { shop: 0.28, showroom: 0.44, flats: 0.6, lawn: 0.8 } as const;
/**
 * A lot shorter than this that draws a showroom falls through to the next kind: a pick of 0.35 on
 * a 12 m lot fails here, stays below 0.6 and becomes flats.
 */
const SHOWROOM_MIN_LENGTH = 14;
/** A shop under the viaduct has to fit below its decks. */
const SHOP_HEIGHT = { min: 6.5, max: 10, underViaduct: 9 } as const;
const BACK_TOWER_CHANCE = { open: 0.8, underViaduct: 0.5 } as const;

/**
 * Takes a signed x, so callers on the left multiply by the side first. Height is drawn before yaw,
 * and both come from the shared sequence, so swapping them changes the look of every later draw on
 * the chunk.
 */
export function addImperialPalm({ piece: { b, k }, draw }: AvenueSite, x: number, z: number, height: Range): void {
  withAmbiente(b, 'arvores', () => addPalm(b, k.palm, { x, z, height: draw(...height), yaw: draw(0, 6) }));
}

/**
 * leftFronts is a positive distance from the road's centre, and the side of -1 is what puts it on
 * the left. Each case hands over the whole side, so a landmark or an empty plot never shares it
 * with a row.
 */
export function addLeftBlock(site: AvenueSite): void {
  const { b, k, K, c } = site.piece;
  const { leftFronts } = site;
  if (c.mark === 'teatro') {
    withAmbiente(b, 'predios', () => addTeatro(b, k, K.warmPool, { side: -1, x: leftFronts + 42, z: MID_Z }));
  } else if (c.mark === 'vazioE') addEmptyPlot(site, -1, leftFronts);
  else fillAvenueSide(site, -1, leftFronts);
}

/**
 * The exit is tested before the marks, so a mark on an exit chunk has no effect on this side. Each
 * landmark sets its own distance behind the fronts through `lot`, such as 12 m for the shopping
 * and 0.5 m for the posto.
 */
export function addRightBlock(site: AvenueSite): void {
  const { b, k, K, c } = site.piece;
  const lot = (setBack: number) => ({ side: 1, x: site.rightFronts + setBack, z: MID_Z });
  if (site.isExit) addExitMeadow(site);
  else if (c.mark === 'shopping') withAmbiente(b, 'predios', () => addShopping(b, k, K.coldPool, lot(12)));
  else if (c.mark === 'posto') withAmbiente(b, 'predios', () => addPosto(b, k, K.coldPool, lot(0.5)));
  else if (c.mark === 'vazioD') addEmptyPlot(site, 1, site.rightFronts);
  else fillAvenueSide(site, 1, site.rightFronts);
}

function addExitMeadow(site: AvenueSite): void {
  const { piece, draw } = site;
  const { b, c, emax } = piece;
  withAmbiente(b, 'beira', () =>
    addFencedLawn(b, { side: 1, x: emax(1) + 9, z: MID_Z, length: CHUNK_LENGTH, depth: 60 }),
  );
  // The palm is left out of low pieces and of variant 1. Its arguments are drawn only if both
  // tests pass.
  if (!piece.low && c.variant !== 1) addImperialPalm(site, emax(1) + draw(14, 40), -draw(6, 42), [9, 13]);
}

function addEmptyPlot(site: AvenueSite, side: Side, front: number): void {
  const { piece, city, draw } = site;
  // Centred 40 m behind the fronts and 80 m wide, the lawn starts exactly at the front line. Half
  // its height of 0.08 lifts it to rest on y = 0.
  piece.b.box([80, 0.08, CHUNK_LENGTH], city.lawn, [side * (front + 40), 0.04, MID_Z], { faces: FACE_TOP });
  for (let palms = piece.low ? 1 : 3; palms > 0; palms--) {
    addImperialPalm(site, side * (front + draw(4, 30)), -draw(4, 44), [10, 14]);
  }
}

/**
 * The row is filled first and the tower behind it is drawn afterwards. Both use one sequence, so
 * an extra draw inside any lot also moves or removes the tower.
 */
function fillAvenueSide(site: AvenueSite, side: Side, front: number): void {
  const { piece, draw, underViaduct } = site;
  // Lots run towards negative z from their start: one that starts at -10 with a length of 20 is
  // centred on -20 and ends at -30.
  lineUp(ROW, draw, (startZ, length) => fillLot(site, { side, x: front, z: startZ - length / 2, length }));
  if (draw() >= BACK_TOWER_CHANCE[underViaduct ? 'underViaduct' : 'open']) return;
  const tower = { side, x: front + draw(40, 110), z: -draw(8, 40), depth: draw(14, 20) };
  addTower(site, tower, [34, piece.low ? 50 : 82]);
}

function fillLot(site: AvenueSite, lot: RowLot): void {
  // Drawn even under the viaduct, where the answer is a shop whatever the number, so the tests
  // below must keep their order: each bound relies on the ones before it having failed.
  const pick = site.draw();
  if (pick < LOT_BELOW.shop || site.underViaduct) addShop(site, lot);
  else if (pick < LOT_BELOW.showroom && lot.length >= SHOWROOM_MIN_LENGTH) addShowroom(site, lot);
  else if (pick < LOT_BELOW.flats) addWalledFlats(site, lot);
  else if (pick < LOT_BELOW.lawn) addAdvertLawn(site, lot);
  else addOfficeBlock(site, lot);
}

function addShop({ piece, draw, underViaduct }: AvenueSite, { side, x, z, length }: RowLot): void {
  const distance = x + draw(0.5, 2);
  const height = draw(SHOP_HEIGHT.min, underViaduct ? SHOP_HEIGHT.underViaduct : SHOP_HEIGHT.max);
  addShopBuilding(piece, { side, distance, z, depth: length, height, width: draw(12, 16) });
}

function addShowroom({ piece: { b, k }, draw }: AvenueSite, lot: RowLot): void {
  withAmbiente(b, 'predios', () => {
    // The dark forecourt fills the 6 m from the lot's front to the store, which is why the store's
    // x is moved back by the same 6.
    b.box([6, 0.05, lot.length], k.dark, [lot.side * (lot.x + 3), 0.03, lot.z], { faces: FACE_TOP });
    addStoreBlock(b, k.dark, { ...lot, x: lot.x + 6, shop: Math.floor(draw(0, CITY_SHOPS.length)) });
  });
}

function addWalledFlats(site: AvenueSite, { side, x, z, length }: RowLot): void {
  const { piece, draw } = site;
  const { b, k, K, low } = piece;
  const setBack = draw(7, 12);
  // Stops the wall 0.3 m short of both ends of the lot, so neighbours' walls don't touch: a 20 m
  // lot has 9.7 m of wall on either side of z.
  const reach = length / 2 - 0.3;
  withAmbiente(b, 'predios', () => addRailWall(b, k.dark, { side, x: x + 0.6, z0: z + reach, z1: z - reach }));
  if (!low) addBroadleafTree(piece, side * (x + 3.5), z + draw(-length / 3, length / 3), draw(0.9, 1.2), K.crown2);
  // The tower gives up at least 2 m of the lot's length, so a 10 m lot limits it to 8 m even
  // though the draw starts at 14.
  addTower(site, { side, x: x + setBack, z, depth: Math.min(length - 2, draw(14, 20)) }, [28, low ? 40 : 66]);
}

function addTower(
  { piece: { b, k }, draw }: AvenueSite,
  plot: Omit<RowLot, 'length'> & { depth: number },
  height: Range,
): void {
  // The literal is evaluated from top to bottom, so width, height and colour are drawn in this
  // order.
  const tower = { ...plot, width: draw(14, 18), height: draw(...height), white: draw() < 0.5 };
  withAmbiente(b, 'predios', () => addResidence(b, k.beacon, tower));
}

function addAdvertLawn({ piece: { b, k, K }, draw }: AvenueSite, lot: RowLot): void {
  const { side, x, z, length } = lot;
  withAmbiente(b, 'beira', () => addFencedLawn(b, { ...lot, x: x + 0.4, depth: draw(22, 40) }));
  // One number picks both the kind of advert and its variant. Below 0.2 and from 0.2 to 0.4 give
  // the two towers, then 0.4 to 0.55 and 0.55 to 0.7 the two boards. A 0.6 on a 10 m lot leaves
  // just the lawn, since a board needs more than 12 m.
  const advert = draw();
  if (advert < 0.4) {
    withAmbiente(b, 'beira', () => addLedTower(b, { x: side * (x + 6), z }, advert >= 0.2));
  } else if (advert < 0.7 && length > 12) {
    withAmbiente(b, 'beira', () => addLedBoard(b, k.dark, K.coldHead, { x: side * (x + 9), z }, advert >= 0.55));
  }
}

function addOfficeBlock({ piece: { b, k }, city, draw }: AvenueSite, { side, x, z, length }: RowLot): void {
  const [width, height] = [draw(14, 20), draw(16, 30)];
  // Adding half the width keeps the facade 3 m behind the lot's front however wide the block is,
  // in line with the storefronts below. With x = 30 and a width of 16 the centre is 41 and the
  // facade 33.
  const centreX = side * (x + 3 + width / 2);
  withAmbiente(b, 'predios', () => {
    b.box([width, height, length - 1], city.bands, [centreX, height / 2, z], { faces: FACES_SIDES, su: -16, sv: -16 });
    // The roof slab sits on top of the walls, its centre half its thickness above them, and
    // overhangs them by 0.2 m all round.
    b.box([width + 0.4, 0.5, length - 0.6], k.dark, [centreX, height + 0.25, z]);
    storefrontRow(b, k.street, { side, x: x + 3, z, length: length - 1 });
  });
}
