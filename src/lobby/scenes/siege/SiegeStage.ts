/**
 * Puts the siege in the place of the road behind the menu: its lights, its sound and the player's car in it. All that
 * it changes in the game it puts back when it leaves.
 */
import { type Object3D, Vector3 } from 'three';
import { clamp } from '@/base/maths';
import { gameMusic } from '@/core/audio/raceMusic';
import { behindScreen, forgetPicture } from '@/core/frame/coveredScene';
import type { Game } from '@/core/Game';
import { leaveBackdrop } from '@/core/gameover/resultBackdrop';
import { NO_INPUT } from '@/core/gameStates';
import { resetRoute } from '@/core/run/routeReset';
import { snapRig } from '@/player/camera/CameraRig';
import { setHeadlight, setLightsOff, setLobbyGlare } from '@/player/carLights';
import { resetCar, updateCar } from '@/player/carPhysics';
import { flattenWorld } from '@/render/bend/worldBend';
import { gfxNow } from '@/render/quality/gfxOptions';
import { hideWorld } from '@/road/world/WorldStreamer';
import { setLobbyFrontKey, setLobbyLight } from '@/scenery/sky/skyLights';
import { isRich, type VenueTier } from '@/scenery/venueTier';
import { a11yState } from '@/shell/a11y/a11yState';
import { screenFade } from '@/shell/page/screenFade';
import { type HeliSound, setHeli } from '@/sound/world/worldVoices';
import { clearRoadblock } from '@/traffic/police/BlitzRoadblock';
import { resetPolice } from '@/traffic/police/PoliceManager';
import { clearTraffic } from '@/traffic/trafficSpawning';
import { FreeAreaWatch, measureFreeArea } from '../../layout/freeArea';
import type { BackdropFrame, BackdropScene } from '../backdropScene';
import { lobbyFarolOn } from '../lobbyHeadlights';
import { CercoScene } from './CercoScene';
import { measureCercoCar } from './carBox';
import { prebuildCerco } from './siegeStation';

/** Factors on the night's lights and on what surfaces reflect. Weak devices have no reflections to make up for the dark. */
const LIGHT = {
  plain: { hemi: 2.6, moon: 2.2, env: 2.4 },
  rich: { hemi: 1.5, moon: 1.3, env: 1.35 },
  sweep: 0.6,
  siren: 0.6,
  /** The moon's share for cars that stand in a row and look into the camera. */
  squadMoon: 1.6,
} as const;
const SIREN_LEVEL = 0.09;
const ROTOR = {
  slot: 2,
  level: 0.11,
  halfAtM: 24,
  falloff: 1.55,
  pan: { gain: 1.15, most: 0.92, nearestM: 7 },
  cutoff: { leastHz: 420, moreHz: 8200, fadesOverM: 75 },
} as const;

export async function buildStage(game: Game, tier: VenueTier, rest: () => Promise<void>): Promise<SiegeStage> {
  return new SiegeStage(game, new CercoScene(tier, await prebuildCerco(tier, rest)));
}

export class SiegeStage {
  on = false;
  /** How loud the sirens are, 0 for silence. */
  cercoSiren = 0;
  readonly freeArea: FreeAreaWatch;
  private readonly input: BackdropFrame;
  /** The car model that the scene was last fitted to. */
  private cercoModelRef: object | null = null;
  /** What has been hidden, to be shown again. */
  private cercoSaved: Object3D[] = [];
  private cercoEnvBase = 0;

  constructor(
    private readonly game: Game,
    readonly scene: BackdropScene,
    measure = measureFreeArea,
  ) {
    this.freeArea = new FreeAreaWatch(measure);
    this.input = { dt: 0, aspect: 1, free: this.freeArea.area, calm: false, photo: false };
  }

  get tier(): VenueTier {
    return this.scene.tier;
  }

  /** What must be ready to be drawn before the scene shows. */
  get drawn(): readonly Object3D[] {
    return [this.scene.root, ...this.scene.copCars];
  }

  /** Every step while it is the backdrop. */
  frame(dt: number): void {
    const { game, scene, input } = this;
    if (!this.on) this.enter();
    // Beside a panel the car is to be seen, and the panel may have come after the picture.
    if (behindScreen(game) && game.cine.aside && this.freeArea.outdated()) forgetPicture(game.loop);
    if (behindScreen(game)) {
      this.hush();
      return;
    }
    this.freeArea.update(dt);
    this.fitCar();
    updateCar(game.player, dt, NO_INPUT, 0, false);
    this.switchHeadlights();
    input.dt = dt;
    input.aspect = game.rig.camera.aspect;
    input.calm = a11yState.reduceMotion;
    input.photo = a11yState.photo;
    scene.update(input);
    this.standCar();
    this.cercoLights();
    this.cercoSound();
  }

  exit(): void {
    const { game, scene } = this;
    const { player, rig, env, powers } = game;
    if (!this.on) return;
    this.on = false;
    if (game.state === 'menu') screenFade();
    this.freeArea.stop();
    for (const object of this.drawn) object.removeFromParent();
    for (const object of this.cercoSaved.splice(0)) object.visible = true;
    hideWorld(game.world, false);

    setLobbyLight(env, 1, 1);
    setLobbyFrontKey(env, false);
    // A showroom that has just opened has set its own.
    if (!rig.showroom.on) game.scene.environmentIntensity = this.cercoEnvBase;
    game.scene.environmentRotation.y = 0;
    this.hush();
    player.root.rotation.y = 0;
    player.root.position.z = 0;
    player.visual.visible = true;
    setHeadlight(player, gfxNow.lights === 'on');
    setLobbyGlare(player, false);
    setLightsOff(player, powers.lightsOff);
    if (rig.override === scene.cam) rig.override = null;
    if (game.state !== 'menu') return;
    resetCar(player);
    snapRig(rig, player);
  }

  dispose(): void {
    this.exit();
    this.scene.dispose();
  }

  private enter(): void {
    const { game, scene } = this;
    const { player, rig, traffic } = game;
    this.on = true;
    // It may have been ready only after the player had opened a screen, behind which a weak device draws nothing.
    forgetPicture(game.loop);
    leaveBackdrop(game);
    screenFade();
    clearTraffic(traffic);
    clearRoadblock(game.blitz);
    resetPolice(game.police);
    leaveSpecialRoad(game);
    resetCar(player);
    player.root.rotation.y = Math.PI;
    this.cercoModelRef = null;
    this.cercoEnvBase = game.scene.environmentIntensity;

    this.cercoSaved = roadside(game).filter(({ visible }) => visible);
    for (const object of this.cercoSaved) object.visible = false;
    hideWorld(game.world, true);
    for (const car of scene.copCars) traffic.group.add(car);
    game.scene.add(scene.root);
    flattenWorld();
    rig.override = scene.cam;
    setLobbyFrontKey(game.env, scene.squad !== undefined);
    this.freeArea.start();
  }

  private fitCar(): void {
    const { model } = this.game.player;
    if (!model || model === this.cercoModelRef) return;
    this.cercoModelRef = model;
    this.scene.placeCar(measureCercoCar(model.group));
  }

  /** In a row, where its place is, and in the smoke of its arrival not at all. */
  private standCar(): void {
    const { root, visual } = this.game.player;
    const pose = this.scene.squad?.myPose;
    if (!pose) return;
    root.position.x = pose.x;
    root.position.z = pose.z;
    root.rotation.y = Math.PI + pose.yaw;
    visual.visible = pose.visible;
  }

  /** The lobby has a switch of its own for them. */
  private switchHeadlights(): void {
    const { player, powers } = this.game;
    setLobbyGlare(player, true);
    const off = !lobbyFarolOn() || powers.lightsOff;
    if (player.lights.lightsOff !== off) setLightsOff(player, off);
  }

  private cercoLights(): void {
    const { game, scene, cercoEnvBase } = this;
    const { hemi, moon, env } = isRich(scene.tier) ? LIGHT.rich : LIGHT.plain;
    const hemiNow = hemi + LIGHT.sweep * scene.sweep;
    const moonNow = scene.squad ? LIGHT.squadMoon * moon : moon;
    setLobbyLight(game.env, hemiNow, moonNow, LIGHT.siren * scene.red, LIGHT.siren * scene.blue);
    game.scene.environmentIntensity = cercoEnvBase * env;
    // The night's glow is baked behind a camera that looks down the road. Seen from the other side, it whitens the car.
    const { pos, look } = scene.cam;
    game.scene.environmentRotation.y = Math.atan2(pos.x - look.x, pos.z - look.z);
  }

  /** Both belong to the menu's music, and go with it. */
  private cercoSound(): void {
    const { game, scene } = this;
    const level = gameMusic(game) ? clamp(game.settings.musicVolume, 0, 1) : 0;
    this.cercoSiren = SIREN_LEVEL * level;
    setHeli(game.audio, ROTOR.slot, level > 0 ? rotorHeard(game, scene, level) : null);
  }

  private hush(): void {
    this.cercoSiren = 0;
    setHeli(this.game.audio, ROTOR.slot, null);
  }
}

/** The station has a clear night of its own: no tunnel's air, no biome's sky and no rain may hang over it. */
function leaveSpecialRoad(game: Game): void {
  const { route, worldDistance } = game;
  const { type, biome } = route.segmentAt(worldDistance);
  const weather = route.rainAt(worldDistance) + route.neveAt(worldDistance) + route.mistAt(worldDistance);
  if (type === 'tunnel' || biome || weather > 0) resetRoute(game);
}

/** Whatever belongs to the road and is not part of the world's own group. */
function roadside({ blitz, specials, rivals, remotes, effects, weather, season }: Game): Object3D[] {
  const { trail, skid, fx } = effects;
  const groups = [blitz, specials, rivals, remotes, trail, skid, fx, weather.rain].map(({ group }) => group);
  return season.decor ? [...groups, season.decor.fx, season.decor.extra] : groups;
}

const heard = new Vector3();
const sound: HeliSound = { level: 0, pan: 0, cutoffHz: 0, rate: 1, slap: 0, low: false };

function rotorHeard({ rig: { camera } }: Game, { heliPos, tier }: BackdropScene, level: number): HeliSound | null {
  const { pan, cutoff } = ROTOR;
  if (!heliPos) return null;
  const distance = heliPos.distanceTo(camera.position);
  heard.copy(heliPos).applyMatrix4(camera.matrixWorldInverse);
  sound.low = !isRich(tier);
  sound.level = (ROTOR.level * level) / (1 + (distance / ROTOR.halfAtM) ** ROTOR.falloff);
  sound.pan = clamp((pan.gain * heard.x) / Math.max(pan.nearestM, Math.hypot(heard.x, heard.z)), -pan.most, pan.most);
  sound.cutoffHz = cutoff.leastHz + cutoff.moreHz * Math.exp(-distance / cutoff.fadesOverM);
  return sound;
}
