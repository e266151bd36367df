/*
 * Draws either loose cabin parts laid out in rows or one furnished cabin from the driver's eye,
 * under the night sky. `show` first sets what the builders and materials share: quality tier, sky,
 * fonts, gauges and glows. Then `lay` or `furnish` answers a group and, as a side effect, places
 * the renderer's camera. Only after that are the camera's matrices brought up to date, the cabin
 * light aimed by them and the frame drawn. Renderer and camera are kept between pictures, so each
 * run has to set them again.
 */
import { Group, Matrix4, Vector3 } from 'three';
import { runSync } from '@/base/loading/slicedJobs';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { CharmPendulum } from '@/cockpit/charms/CharmPendulum';
import { charmOrNone } from '@/cockpit/charms/charmCatalogue';
import { buildInterior } from '@/cockpit/interior/buildInterior';
import { factoryInterior, type InteriorChoice } from '@/cockpit/interior/interiorChoice';
import type { CabinDetail } from '@/cockpit/interior/interiorRecords';
import { aimCabinLight, cabinLight, clearGlows, setGlow } from '@/cockpit/materials/cabinLight';
import { setLiteMaterials } from '@/cockpit/materials/interiorMaterials';
import { WindscreenRain } from '@/cockpit/windscreen/WindscreenRain';
import type { GameRenderer } from '@/render/GameRenderer';
import { renderFrame } from '@/render/GameRenderer';
import type { RenderTier } from '@/render/pixelRatio';
import { setGfxTier } from '@/render/quality/gfxOptions';
import { HIGHWAY_THEMES } from '@/road/route/highwayThemes';
import { setSkyTheme, updateSky } from '@/scenery/sky/SkyEnvironment';
import { type Gauges, type Layout, setGauges, TABLES } from '../../cockpit/cabinTable';
import type { Scene, SceneParams } from '../../scene';
import { nightStage } from '../../scenery/nightStage';

const FIELD_OF_VIEW = 40;
const HEIGHT_M = 1.1;
/**
 * The rain is advanced in steps of a sixtieth of a second, not in one leap.
 */
const FRAME_S = 1 / 60;
const carMatrix = new Matrix4();

/** Fills the picture with the rows. */
function lay({ camera }: GameRenderer, { things, columns, pitch: [across, up] }: Layout): Group {
  // With fewer things than columns the row shrinks to what is there and stays centred. At least
  // one thing is needed: with none, `rows` becomes NaN and so does the camera's place.
  const inRow = Math.min(columns, things.length);
  const rows = Math.ceil(things.length / inRow);
  const table = new Group();
  for (const [i, thing] of things.entries()) {
    // Added to the position that a thing brings along, so its own offset survives. Rows fill from
    // the top: of five things in three columns, the last lands in the middle column, half a pitch
    // below the centre.
    thing.position.x += across * ((i % inRow) - (inRow - 1) / 2);
    thing.position.y += up * ((rows - 1) / 2 - Math.floor(i / inRow));
    table.add(thing);
  }
  table.position.y = HEIGHT_M;
  camera.fov = FIELD_OF_VIEW;
  // Half the height the picture must show: that of the rows, or that of the width divided by the
  // aspect, whichever is greater. Two rows of 0.5 need 0.5; three columns of 0.6 at aspect 1.5
  // need 0.6, so 0.6 wins.
  const halfHeight = Math.max((rows * up) / 2, (inRow * across) / 2 / camera.aspect);
  // Dividing by 360 instead of 180 gives half the angle in radians. For a half height of 0.6 the
  // camera stands 0.6 / tan 20° = 1.65 away from the plane z = 0.
  camera.position.set(0, HEIGHT_M, halfHeight / Math.tan((FIELD_OF_VIEW * Math.PI) / 360));
  camera.lookAt(0, HEIGHT_M, 0);
  return table;
}

/** A cabin with all that may lie or hang in it, after so many seconds of rain. */
function furnish({ camera }: GameRenderer, params: SceneParams, choice: InteriorChoice, detail: CabinDetail): Group {
  // The body of the cabin comes from `model`, while its trim arrives in `choice`, which `show`
  // takes from `look`. One car's cabin can thus be shown in another's trim.
  const spec = CAR_SPECS[params.text('model', 'aero')];
  const item = params.text<'helmet'>('item', 'helmet');
  const { root, layout, glows, wheel, mirror } = runSync(buildInterior(spec, false, { ...choice, item }, detail));
  for (const [slot, { a, b, radius, color, k }] of glows.entries()) setGlow(slot, a, b, radius, color, k);
  const rain = new WindscreenRain(layout);
  const speed = params.number('speed', 20);
  // The default of 12.4 seconds takes about 744 steps before the one picture. With seconds=0 the
  // glass stays as it was constructed.
  for (let t = 0; t < params.number('seconds', 12.4); t += FRAME_S)
    rain.update(FRAME_S, params.number('rain', 0.8), speed, false);
  const charm = new CharmPendulum(charmOrNone(params.text('charm', 'dice')));
  charm.group.position.set(0.04, -0.033, 0);
  mirror.add(charm.group);
  root.add(rain.mesh);
  wheel.update(0.9, false, 1);
  camera.fov = params.number('fov', 57);
  camera.position.copy(layout.eye).setY(layout.eye.y + layout.dy);
  const turn = params.number('turn', 0);
  // `turn` is in radians: 0 looks along negative z, and a positive turn goes to the right. Any
  // turn also lowers the gaze. Adding the camera's position makes a point to look at out of the
  // direction.
  camera.lookAt(new Vector3(Math.sin(turn), turn ? -0.6 : -0.1, -Math.cos(turn)).add(camera.position));
  return root;
}

export default {
  about: `What a cabin is made of: show (${Object.keys(TABLES).join(', ')}, cabin), tier, style, turn; rpm, kmh; rain, item, charm`,
  reusable: true,
  async show(params) {
    const tier = params.text<RenderTier>('tier', 'high');
    const { renderer, env } = await nightStage(tier);
    // Any tier other than low or medium counts as high.
    setGfxTier(tier === 'low' || tier === 'medium' ? tier : 'high');
    const { scene, camera } = renderer;
    setSkyTheme(env, HIGHWAY_THEMES[0], true);
    updateSky(env, 0);
    // Text drawn on a canvas does not wait for a web font but falls back to another, so both
    // weights are loaded before anything is built.
    await document.fonts.load('800 100px "Barlow Condensed"');
    await document.fonts.load('900 100px "Barlow Condensed"');

    const choice = factoryInterior(CAR_SPECS[params.text('look', 'aero')]);
    const gauges: Gauges = {
      kmh: params.number('kmh', 186),
      rpm: params.number('rpm', 0.83),
      gear: params.number('gear', 4),
      nitro: params.number('nitro', 0.7),
      time: params.number('time', 0.1),
    };
    setGauges(gauges);
    // This has to come before the parts are built, because `furnish` sets the glows of its cabin
    // while it builds.
    clearGlows();
    setLiteMaterials(tier !== 'high');
    const shown = params.text<keyof typeof TABLES | 'cabin'>('show', 'wheels');
    const things =
      shown === 'cabin'
        ? furnish(renderer, params, choice, tier === 'high' ? 'high' : 'mid')
        : lay(renderer, TABLES[shown](choice, gauges, params.text('style', ''), params.number('turn', 0)));
    cabinLight.uCkPass.value = params.number('lamp', 0);
    scene.add(things);
    // Both `lay` and `furnish` change the field of view, which has no effect until the projection
    // is computed again. The world matrix is refreshed too, before the light is aimed with this
    // camera.
    camera.updateProjectionMatrix();
    camera.updateMatrixWorld();
    aimCabinLight(carMatrix, camera);
    renderFrame(renderer);
    const { calls, triangles } = renderer.frameInfo;
    return { calls, triangles, programs: renderer.renderer.info.programs?.length };
  },
} satisfies Scene;
