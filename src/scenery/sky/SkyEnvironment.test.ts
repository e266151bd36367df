// @vitest-environment happy-dom
import {
  type BufferGeometry,
  Color,
  type Material,
  type Mesh,
  type Object3D,
  Scene,
  ShaderMaterial,
  Vector3,
} from 'three';
import { afterEach, describe, expect, test, vi } from 'vitest';
import { HIGHWAY_THEMES } from '@/road/route/highwayThemes';
import { resetA11y, setA11y } from '@/shell/a11y/a11yState';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import { biomeSkyKey, themeWithBiomeSky } from './biomeSky';
import { SKY_ORDER } from './effects/skyLayers';
import { setLenda } from './legendSky';
import { skyDir } from './objects/skyShapes';
import { SkyEnvironment, setSkylineLevel, setSkyTheme, updateSky } from './SkyEnvironment';
import { setSkyDense, setSkyFlash, setSkyMicro, setSkyMist, setSkyRain, setSkyTunnel, setSkyView } from './skyAir';
import { setLobbyFrontKey, setLobbyLight, setStudioBoost } from './skyLights';
import { prepareBiomeSky, setBiomeSky, setE5Sky, setEventSky, setNight } from './skyNight';
import {
  DAILY_NIGHTS,
  EVENT_NIGHTS,
  HOLIDAY_NIGHTS,
  NIGHT_KEYS,
  type NightKey,
  SNOW_SKY,
  SPECIAL_NIGHTS,
} from './skyThemes';
import { SKY_LAYOUT } from './skyTuning';

installCanvas();

const [aurora, , central] = HIGHWAY_THEMES;

/**
 * The theme is set with `instant`, so a test starts from aurora's settled colours and can compare
 * them without running the sky first.
 */
function newSky(low = false) {
  const env = new SkyEnvironment(new Scene(), low);
  setSkyTheme(env, aurora, true);
  return env;
}

/**
 * Runs whole steps of 0.05 s: 0.5 s gives ten, and 0.05 s gives exactly one, which is how the
 * tests push a changed input through `updateSky` once.
 */
function run(env: SkyEnvironment, seconds: number): void {
  for (let step = 0; step < seconds * 20; step++) updateSky(env, 0.05);
}

/**
 * three.js raises an attribute's `version` each time `needsUpdate` is set to true, so the
 * difference between two readings is the number of repaints in between.
 */
const domePaintings = (env: SkyEnvironment) => (env.skyMesh.geometry.attributes.color as { version: number }).version;
/**
 * Reads the draw range and not the buffer size, because the small stars are built once with a
 * fixed capacity and a night changes how many of them are drawn.
 */
const starCounts = (env: SkyEnvironment) => [env.starsPts, env.bright].map(({ geometry }) => geometry.drawRange.count);
/**
 * The cast hides that an empty group gives undefined; callers that may meet one need `?.`.
 */
const firstEffect = (group: Object3D) => group.children[0] as Mesh<BufferGeometry, Material>;

// The accessibility settings are shared by the whole module, so a test that turns on
// photosensitive mode would otherwise change the nights of the tests after it.
afterEach(resetA11y);

describe('colours', () => {
  test('ease to a new highway, then the dome is left alone until lightning', () => {
    const env = newSky();
    setSkyTheme(env, central);
    run(env, 0.5);
    // Half a second in, the horizon must have left the old colour without having reached the new
    // one, which rules out both a jump and a stall.
    expect([aurora.skyHorizon, central.skyHorizon]).not.toContain(env.colors.horizon.getHex());
    run(env, 10);
    expect(env.colors.horizon.getHex()).toBe(central.skyHorizon);

    const settled = domePaintings(env);
    setSkyFlash(env, 1);
    run(env, 0.05);
    setSkyFlash(env, 0);
    run(env, 2);
    // The flash gets one step and its end gets forty, yet just two repaints are allowed: one to
    // light the dome and one to put it back.
    expect(domePaintings(env)).toBe(settled + 2);
  });

  test("a night's tint shows at once, but not on the mountain highway", () => {
    const env = newSky();
    setNight(env, 'vermelho');
    expect(env.colors.horizon.getHex()).toBe(new Color(aurora.skyHorizon).lerp(new Color(0x340a12), 0.42).getHex());
    // `serraSky` is a plain field without a setter, so nothing reacts until the next updates read
    // it; hence the run before the horizon is compared again.
    env.serraSky = true;
    run(env, 10);
    expect(env.colors.horizon.getHex()).toBe(aurora.skyHorizon);
  });

  test.each([
    { night: 'lua', chosen: false, wins: 'event' },
    { night: 'lua', chosen: true, wins: 'night' },
    { night: 'halloween', chosen: false, wins: 'night' },
  ] as const)('under an event, $night (chosen by the server: $chosen) has the sky of the $wins', (row) => {
    const look = (env: SkyEnvironment) => [env.colors.horizon, env.moonSprite.material.color, env.moonSprite.scale];
    // The values are far from those of a real night (a pure green at full strength, a moon scale
    // of 99), so the two possible winners cannot be mistaken for each other.
    const event = { top: 0, horizon: 0x00ff00, fog: 0, k: 1, moon: 0x00ff00, moonScale: 99 };
    const [both, alone] = [newSky(), newSky()];
    setEventSky(both, event);
    setNight(both, row.night, row.chosen);
    if (row.wins === 'event') setEventSky(alone, event);
    else setNight(alone, row.night);
    // The sky that got both inputs must equal one that got the winner alone. 'lua' beats the event
    // just when the server chose it, while 'halloween' wins without that.
    expect(look(both)).toEqual(look(alone));
  });

  test('the 500 km event turns any sky gold for its time, on the mountain highway too', () => {
    const env = newSky();
    setNight(env, 'halloween');
    env.serraSky = true;
    setE5Sky(env, true);
    run(env, 10);
    expect(env.colors.horizon.r).toBeGreaterThan(2 * env.colors.horizon.b);
    setE5Sky(env, false);
    run(env, 10);
    // The halloween theme is still set here, but the mountain highway keeps its tint out, so what
    // returns is aurora's own horizon.
    expect(env.colors.horizon.getHex()).toBe(aurora.skyHorizon);
  });

  test('a biome lends its sky, the avenue only its fog, and the record stays the same object', () => {
    // 'neve' gives null although it is a biome, because its entry in the table is null; its
    // colours are blended in with the snow.
    expect([biomeSkyKey('ponte'), biomeSkyKey('neve'), biomeSkyKey(undefined)]).toEqual(['ponte', null, null]);
    expect(themeWithBiomeSky('velmir', aurora)).toMatchObject({ fog: 0x150c14, skyHorizon: aurora.skyHorizon });
    // `toBe` compares identity: two calls with the same biome and theme name must return the one
    // cached record, not two equal copies.
    expect(themeWithBiomeSky('ponte', aurora)).toBe(themeWithBiomeSky('ponte', aurora));
  });
});

describe('weather and light', () => {
  test('every cause of fog multiplies the density of the view', () => {
    const env = newSky();
    setNight(env, 'neblina');
    setSkyRain(env, 1);
    setSkyMist(env, 0.5);
    setSkyDense(env, 1);
    setSkyView(env, 'far');
    // The four factors multiply to 8.925, so a density of about 0.0321 divided by them leaves the
    // view's base of 0.0036. Six digits are needed: with the default two, even a density of 0
    // would pass.
    expect(env.fog.density / (1.25 * 1.7 * 2.1 * 2)).toBeCloseTo(0.0036, 6);
    setSkyMicro(env, true);
    // The view is still 'far' here, so `micro` must replace the view's base and leave the weather
    // factors as they were.
    expect(env.fog.density / (1.25 * 1.7 * 2.1 * 2)).toBeCloseTo(0.0092, 6);
  });

  test('rain hides moon and stars, whichever night comes meanwhile', () => {
    const env = newSky();
    setSkyRain(env, 0.5);
    setNight(env, 'lua');
    // The night is set after the rain on purpose: applying a theme must not bring back the
    // opacities that the rain has taken away.
    expect([env.moonSprite.material.opacity, env.starsPts.material.opacity]).toEqual([0, 0]);
    setSkyRain(env, 0.08);
    expect([env.moonSprite.material.opacity, env.starsPts.material.opacity]).toEqual([0.5, 0.8]);
  });

  test('of what hangs in the sky, only balloons and fireworks are seen in the rain', () => {
    const seen = (night: NightKey, rain: number) => {
      const env = newSky();
      setNight(env, night);
      setSkyRain(env, rain);
      // Five seconds outlast the 2.5 s fade of the effects, so an opacity of 0 here comes from the
      // rain and not from a fade that has yet to begin.
      run(env, 5);
      const hung = [...env.skyFx.group.children, ...env.meteors.group.children] as Mesh<BufferGeometry, Material>[];
      // Shader materials carry their strength in the `uK` uniform and the others in `opacity`, the
      // same split that `SkyFx` makes when it writes them.
      const isLit = ({ material, visible }: (typeof hung)[number]) =>
        visible && (material instanceof ShaderMaterial ? material.uniforms.uK.value : material.opacity) > 0;
      return new Set(hung.filter(isLit).map(({ renderOrder }) => renderOrder));
    };
    const inTheRain = NIGHT_KEYS.flatMap((night) => [...seen(night, 0.5)]);
    expect(new Set(inTheRain)).toEqual(new Set([SKY_ORDER.airborne]));
    // Guards against an empty proof: without rain the same probe does find bodies, so their
    // absence above means something.
    expect(seen('halloween', 0)).toContain(SKY_ORDER.bodies);
  });

  test('mist and dense fog fade the skyline, a tunnel hides the haze, and the scenery level thins the towers', () => {
    const env = newSky();
    const { mesh } = env.skyline;
    // A hidden mesh counts as 0, whatever opacity its material was left with. The last pair below
    // sets both levels back to 0, so the tunnel is tried in clear air.
    const opacityIn = (mist: number, dense: number) => {
      setSkyMist(env, mist);
      setSkyDense(env, dense);
      return mesh.visible ? mesh.material.opacity : 0;
    };
    expect([opacityIn(0.125, 0), opacityIn(0.25, 0), opacityIn(0, 0.35), opacityIn(0, 0)]).toEqual([0.5, 0, 0, 1]);
    setSkyTunnel(env, 1);
    run(env, 0.05);
    expect(env.haze.visible).toBe(false);

    setSkylineLevel(env, 'off');
    // Level 'off' takes the mesh out of the group altogether, and 'less' has to add it again. The
    // expected index count is 91 blocks of 12 indices, 1092 in all.
    expect(mesh.parent).toBeNull();
    setSkylineLevel(env, 'less');
    // Half of the towers, and all the low blocks before them.
    expect([mesh.parent, mesh.geometry.index?.count]).toEqual([env.group, (35 + 56) * 12]);
  });

  test("menu scenes scale tonight's moon light and give it back", () => {
    const env = newSky();
    setNight(env, 'lua');
    setStudioBoost(env, true);
    setLobbyLight(env, 2.8, 3);
    setLobbyFrontKey(env, true);
    // Tonight's 1.35 times 5 for the studio and 3 for the lobby makes 20.25. The 2.8 belongs to
    // the hemisphere light and must not show up here.
    expect(env.moonLight.intensity).toBeCloseTo(1.35 * 5 * 3);
    // Straight ahead is negative z, so a positive z puts the key light on the opposite side.
    expect(env.moonLight.position.z).toBeGreaterThan(0);
    setStudioBoost(env, false);
    setLobbyLight(env, 1, 1);
    expect([env.moonLight.intensity, env.moonLight.color.getHex(), env.hemi.intensity]).toEqual([1.35, 0x8fb4ff, 1.1]);
  });
});

describe('nights', () => {
  test.each([
    ['', false, [700, 0]],
    ['estrelado', false, [245, 44]],
    ['estrelado', true, [88, 16]],
    ['halloween', false, [196, 0]],
  ] as const)('"%s" (low: %s) draws %j stars', (night, low, counts) => {
    const env = newSky(low);
    setNight(env, night);
    expect(starCounts(env)).toEqual(counts);
  });

  test('every night has effects that stay finite, and releases them for the next', () => {
    const env = newSky();
    for (const night of NIGHT_KEYS) {
      const released = vi.fn();
      // The listener goes on the outgoing night's material before the switch. On the first pass
      // there is none, and `hadEffects` is false to match.
      firstEffect(env.skyFx.group)?.material.addEventListener('dispose', released);
      const hadEffects = env.skyFx.busy;
      setNight(env, night);
      // Six seconds let the animations move their vertices, so a NaN that arises in motion is
      // caught as well as one from building.
      run(env, 6);
      expect(released.mock.calls.length > 0, night).toBe(hadEffects);
      expect(env.skyFx.busy, night).toBe(true);
      for (const effect of [...env.skyFx.group.children, ...env.meteors.group.children] as Mesh[]) {
        expect(effect.geometry.attributes.position.array.every(Number.isFinite), night).toBe(true);
      }
    }
  });

  test('the calendar can reach every night but the red moon, and events only bring holidays', () => {
    const reached = [...SPECIAL_NIGHTS, ...DAILY_NIGHTS, ...HOLIDAY_NIGHTS];
    expect(NIGHT_KEYS.filter((night) => !reached.includes(night))).toEqual(['vermelho']);
    expect(HOLIDAY_NIGHTS).toEqual(expect.arrayContaining([...EVENT_NIGHTS.values()]));
  });

  test.each([
    ['anonovo', (env: SkyEnvironment) => env.skyFx.group.children.length, 4, 1],
    ['meteoros', (env: SkyEnvironment) => env.meteors.count, 7, 0],
  ] as const)('photosensitive mode takes the flashes out of "%s" on the spot', (night, count, before, after) => {
    const env = newSky();
    setNight(env, night);
    expect(count(env)).toBe(before);
    setA11y('photo', true);
    // No step runs in between: the sky listens for the setting and applies its night again, and
    // since the photo flag is part of the effects' key, the old set is cleared and rebuilt at
    // once.
    expect(count(env)).toBe(after);
  });

  test('a prepared biome sky stays hidden, comes in by its weight, and is never built again', () => {
    const env = newSky();
    const shownToWarmUp: boolean[] = [];
    prepareBiomeSky(env, SNOW_SKY, (object) => shownToWarmUp.push(object.visible));
    const milkyWay = firstEffect(env.bioFx.group);
    run(env, 3);
    // The object was visible while being warmed up, yet after three seconds the set is not busy,
    // because a kept set stays hidden while fade times gain is 0.
    expect([shownToWarmUp, env.bioFx.busy]).toEqual([[true], false]);

    setBiomeSky(env, SNOW_SKY, 0.5);
    expect([milkyWay.material.opacity, env.skyline.mesh.material.opacity]).toEqual([0.5, 0.5]);
    setBiomeSky(env, null);
    run(env, 3);
    expect([starCounts(env), env.skyline.mesh.material]).toEqual([[700, 0], env.skyline.solid]);

    setBiomeSky(env, SNOW_SKY);
    run(env, 3);
    // Fading out hid the prepared set instead of releasing it, so the key still matches and the
    // very same object comes back.
    expect(firstEffect(env.bioFx.group)).toBe(milkyWay);
    expect([milkyWay.material.opacity, env.skyline.mesh.visible]).toEqual([1, false]);
    expect(env.moonSprite.material.opacity).toBeCloseTo(0.18);
  });

  test.each(['terror', 'glitch'] as const)('a %s puts out the sky, and gives back that of the night', (kind) => {
    const env = newSky(true);
    setNight(env, 'vermelho');
    const look = () => {
      // One step first, so that each reading reflects the inputs just set. The theme was instant,
      // so this step does not move the colours by itself.
      run(env, 0.05);
      const { moonLight, hemi, fog, hung, bright, starsPts, skyline, skyMesh } = env;
      const shown = [hung, bright, starsPts, skyline.mesh].map(({ visible }) => visible);
      return [moonLight.color.getHex(), hemi.color.getHex(), fog.density, shown, skyMesh.rotation.z];
    };
    const before = look();
    setLenda(env, kind, 1, 0.5);
    expect(look()).not.toEqual(before);
    // Both kinds hide what hangs on the dome, but the skyline goes out under 'terror' and stays
    // under 'glitch'.
    expect([env.hung.visible, env.skyline.mesh.visible]).toEqual([false, kind === 'glitch']);
    setLenda(env, null, 0, 0);
    expect(look()).toEqual(before);
  });

  test('azimuth grows to the right of straight ahead', () => {
    expect(skyDir(0, 0).distanceTo(new Vector3(0, 0, -770))).toBeCloseTo(0);
    expect(skyDir(90, 0).distanceTo(new Vector3(770, 0, 0))).toBeCloseTo(0);
  });
});

describe('low quality', () => {
  function resize(env: SkyEnvironment, innerHeight: number) {
    // `Object.assign` returns the window itself, so the event is sent after the new height is in
    // place. The step that follows lets the sky catch up before the geometry is read.
    Object.assign(window, { innerHeight }).dispatchEvent(new Event('resize'));
    run(env, 0.05);
    return env.lowSky?.mesh.geometry;
  }

  test('one mesh stands in for the plain sky, and steps aside for a themed night', () => {
    const env = newSky(true);
    const shown = () => {
      run(env, 0.05);
      return [env.lowSky?.mesh.visible, env.skyFull.visible];
    };
    expect(shown()).toEqual([true, false]);
    setNight(env, 'lua');
    expect(shown()).toEqual([false, true]);
    setNight(env, '');
    expect(shown()).toEqual([true, false]);
  });

  test('its land is as light as the fog into which fields and water fade', () => {
    const env = newSky(true);
    const { position, color } = resize(env, 400)?.attributes ?? {};
    let land = 0;
    // Finds the first vertex lying exactly at ground height. The geometry must contain one, since
    // the loop has no other end.
    while (position.getY(land) !== SKY_LAYOUT.ground.y) land++;
    expect(color.getZ(land) / env.fog.color.b).toBeGreaterThan(0.8);
  });

  test('it is rebuilt when the phone turns, and repainted only when the sky changes', () => {
    const env = newSky(true);
    const merged = resize(env, 400);
    const colors = merged?.attributes.color as { version: number; array: Float32Array };
    const { version } = colors;
    expect(Math.max(...colors.array)).toBeCloseTo(1);
    // Going from 400 to 450 keeps the geometry and, as nothing in the sky changed, its colours
    // too; 800 further down is a large enough change to build a new one.
    expect(resize(env, 450)).toBe(merged);
    expect(colors.version).toBe(version);

    setSkyRain(env, 1);
    run(env, 0.05);
    // `colors` still refers to the first geometry, so this also shows that rain repaints the
    // existing buffer in place.
    expect(Math.max(...colors.array)).toBeLessThan(0.1);
    expect(resize(env, 800)).not.toBe(merged);
  });
});
