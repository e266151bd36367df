// Every painted texture and sign, laid out on one sheet.
import {
  BoxGeometry,
  Color,
  Group,
  Mesh,
  MeshBasicMaterial,
  OrthographicCamera,
  PlaneGeometry,
  type Texture,
  Scene as World,
} from 'three';
import { dataTexture } from '@/render/textures/canvasTextures';
import {
  distantWindowsTexture,
  facadeTexture,
  groundNoiseTexture,
  shopFrontTexture,
  windowGridTexture,
} from '@/render/textures/cityTextures';
import { FACADE_STYLE } from '@/render/textures/facadePainter';
import { radialTexture } from '@/render/textures/GradTex';
import {
  beamTexture,
  glowTexture,
  headBeamTexture,
  headPoolTexture,
  rimGlowTexture,
} from '@/render/textures/glowTextures';
import { plateAtlasTexture } from '@/render/textures/plateAtlas';
import { generateRoadMaps } from '@/render/textures/roadMaps';
import { placeRadars } from '@/road/signs/radarSigns';
import { guideSign, plainSign, roundSign } from '@/scenery/signs/signCache';
import type { Scene } from '../../scene';
import { plainRenderer } from '../../stage';

/**
 * Space between cards and around the sheet, as a share of the page's width, which is 1 in this
 * scene.
 */
const GAP = 0.012;
/**
 * Passed to the generator and again as width and height of each texture; the two must agree, or
 * the bytes would not fit the image.
 */
const ROAD_PX = 512;

/**
 * Has the road's own code put up radar signs in a group that is never drawn, then collects the
 * pictures from them. The metal parts share one plain material, since only the faces matter.
 */
function radarFaces(): (Texture | null)[] {
  const chunk = new Group();
  const plain = new MeshBasicMaterial();
  placeRadars(chunk, 0, [10, 110, 310], { metal: plain, dark: plain, bright: plain }, () => 0);
  // Posts and other box-shaped parts are dropped, which leaves the meshes that can carry a face.
  const plates = chunk
    .getObjectsByProperty('type', 'Mesh')
    .filter((part) => part instanceof Mesh && !(part.geometry instanceof BoxGeometry));
  // May hold null for a part without a picture; `show` leaves those out before it lays out the
  // row.
  return plates.map((plate) => (plate instanceof Mesh ? plate.material.map : null));
}

/**
 * Each sheet is a list of rows from top to bottom. They are functions, so only the sheet asked for
 * is painted.
 */
const SHEETS = {
  city: () => [
    [
      ...Object.values(FACADE_STYLE).map((style) => facadeTexture(style, 3 + style)),
      windowGridTexture(),
      distantWindowsTexture(),
    ],
    [shopFrontTexture(), plateAtlasTexture()],
  ],
  road: () => [
    generateRoadMaps(ROAD_PX).map((bytes) => dataTexture(bytes, ROAD_PX, ROAD_PX)),
    [
      groundNoiseTexture(),
      glowTexture(),
      rimGlowTexture(),
      beamTexture(),
      headBeamTexture(),
      headPoolTexture(),
      radialTexture(64, [
        [0, '#fc6'],
        [1, 'rgba(255, 0, 90, 0)'],
      ]),
    ],
  ],
  signs: () => [
    [guideSign('São José dos Campos', 'SAÍDA 148 · 500 m', 'right').map, guideSign('Retorno', '', 'uturn').map],
    [
      guideSign('Centro', 'Aeroporto · Rodoviária', 'up').map,
      guideSign('Santa Bárbara do Monte Verde e Região', '', 'left').map,
    ],
    [roundSign('110').map, roundSign('unlimited').map, plainSign('FIM DO LIMITE DE VELOCIDADE').map],
    radarFaces(),
  ],
};

/**
 * Width divided by height: an image of 512 by 256 gives 2.
 */
function aspectOf({ image }: Texture): number {
  const { width, height } = image as { width: number; height: number };
  return width / height;
}

export default {
  about: 'The painted textures and signs: sheet (city, road, signs)',
  reusable: true,
  show(params) {
    const world = new World();
    world.background = new Color(0x202228);
    let top = -GAP;
    for (const row of SHEETS[params.text<keyof typeof SHEETS>('sheet', 'city')]()) {
      const maps = row.filter((map) => map !== null);
      // Picks the height at which the row fills the width exactly. Two maps with aspects 2 and 1
      // have three gaps, 0.036 in all; the remaining 0.964 divided by 3 gives a height of about
      // 0.321, and widths of about 0.643 and 0.321.
      const height = (1 - GAP * (maps.length + 1)) / maps.reduce((sum, map) => sum + aspectOf(map), 0);
      let left = GAP;
      for (const map of maps) {
        const width = height * aspectOf(map);
        // Planes are made around their centre, hence the halves. The depth of -1 puts the card in
        // front of the camera, which stands at 0 and looks towards negative z.
        const card = new PlaneGeometry(width, height).translate(left + width / 2, top - height / 2, -1);
        world.add(new Mesh(card, new MeshBasicMaterial({ map, transparent: true, toneMapped: false })));
        left += width + GAP;
      }
      top -= height + GAP;
    }
    // One unit is the page's width in both directions, so cards keep their shape. A window of 1600
    // by 900 shows y from 0 down to -0.5625, and rows below that fall outside the picture.
    plainRenderer().render(world, new OrthographicCamera(0, 1, 0, -innerHeight / innerWidth));
  },
} satisfies Scene;
