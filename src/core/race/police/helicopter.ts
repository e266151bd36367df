/** The police helicopter as the player lives it: its alarms, its chip, its rotor and its downwash. */
import { gameMusic } from '@/core/audio/raceMusic';
import type { Game } from '@/core/Game';
import { HeliChip } from '@/hud/race/HeliChip';
import { bigPopup, showToast } from '@/hud/race/Notices';
import { addShake } from '@/player/camera/cameraShake';
import { addBoost } from '@/player/carNitro';
import { prepareObject } from '@/render/warmup/shaderWarmup';
import { a11yState } from '@/shell/a11y/a11yState';
import { vibrate } from '@/shell/device';
import { switchOn } from '@/shell/launch/launchSwitches';
import { tr, trHtml } from '@/shell/text/texts';
import { playEscape } from '@/sound/cues/gameCues';
import { setHeli } from '@/sound/world/worldVoices';
import type { HeliContext, HeliHost, HeliNews } from '@/traffic/helicopter/HeliDirector';
import type { HuntedCar } from '@/traffic/helicopter/OtherHelis';
import { RUN_STATES } from '../../gameStates';
import { tnHasHeli } from '../phaseRules';
import { soundAlarm } from './pursuit';

/** In bottles. */
const SHAKEN_OFF_NITRO = 0.25;
const FLY_BY_VIBRATION_MS = 25;
const OTHERS = { withinM: 450, most: 2 } as const;
/** Behind the menu the rotor is part of the music, at this share of its volume. */
const MENU_ROTOR = 0.22;

/**
 * Keyed by every `HeliNews`, so a new kind of news does not compile until it has an entry here.
 */
const NEWS: Readonly<Record<HeliNews, (game: Game) => void>> = {
  come: (game) => soundAlarm(game, tr('race.heli.come'), tr('race.heli.comeSub')),
  gaveUp: ({ hud }) => showToast(hud, trHtml('race.heli.gaveUp')),
  lost({ hud, player, audio }) {
    bigPopup(hud, tr('race.heli.lost'), tr('race.heli.lostSub'), 'escape');
    addBoost(player, SHAKEN_OFF_NITRO);
    playEscape(audio);
  },
};

export function heliHost(game: Game): HeliHost {
  const chip = new HeliChip();
  return {
    world: game,
    scene: game.scene,
    prepare: (object) => prepareObject(game.renderer, object),
    announce: (news) => NEWS[news](game),
    showChip: (kind, fill) => chip.show(kind, fill),
    sound: (slot, sound) => setHeli(game.audio, slot, sound),
    // The camera shakes on every call, but the phone vibrates only on a fly-by, and not when the
    // player has asked for reduced motion.
    shake(amount, flyBy) {
      addShake(game.rig, amount);
      if (flyBy && !a11yState.reduceMotion) vibrate(FLY_BY_VIBRATION_MS);
    },
  };
}

/**
 * The launch switch comes first, so switching the helicopter off wins over every state of the
 * game. States not named here count as the menu only while its film is active and the graphics are
 * not at their smallest; otherwise the stage is off.
 */
function stageOf({ state, cine, graphics }: Game): HeliContext['stage'] {
  if (!switchOn('heli')) return 'off';
  if (state === 'running' || state === 'paused') return state;
  if (state === 'crashing' || state === 'busted') return 'ending';
  if (state === 'finished' || state === 'spectating') return 'over';
  return cine.active && !graphics.micro ? 'menu' : 'off';
}

function mayCome(game: Game): boolean {
  const { dailyRun, onb, treino, online, careerRun, lenda } = game;
  // In a first lesson the helicopter waits for its own step or for the closing film.
  const tooEarlyInLesson = onb.active && onb.step !== 'heli' && !onb.filmEnd;
  if (dailyRun || tooEarlyInLesson || !treino.police || lenda.inst?.noPolice || online.match?.rk) return false;
  // Compared with `false` on purpose: a run without a career start, or one that leaves the setting
  // undefined, still allows the helicopter.
  return tnHasHeli(game) && careerRun.crStart?.policia.heli !== false;
}

/**
 * One array for all steps, emptied and refilled at each call, so a caller must not keep the result
 * for later.
 */
const hunted: HuntedCar[] = [];

/** Those two of the others with a helicopter after them that are nearest, unless the player wants to see none. */
function huntedOthers({ remotes: { cars, lite }, settings }: Game): readonly HuntedCar[] {
  hunted.length = 0;
  for (let i = 0; i < cars.length && settings.othersHeli && !lite; i++) {
    const { heli, st, group, obstacle } = cars[i];
    const distanceM = Math.abs(obstacle.z);
    if (heli === 0 || st !== 'run' || !group.visible || distanceM > OTHERS.withinM) continue;
    // Insertion by distance: with cars at 100 and 300 m in the list, one at 200 m starts at place
    // 2, moves the 300 m car there and takes place 1. Equal distances keep the order of `cars`.
    let place = hunted.length;
    for (; place > 0 && Math.abs(hunted[place - 1].z) > distanceM; place--) hunted[place] = hunted[place - 1];
    hunted[place] = obstacle;
  }
  // Cut only after the whole scan, since a later car may be nearer than the ones already listed.
  if (hunted.length > OTHERS.most) hunted.length = OTHERS.most;
  return hunted;
}

const context: HeliContext = {
  stage: 'off',
  allowed: false,
  tunnel: 0,
  nearMisses: 0,
  menuSound: 0,
  lite: false,
  others: null,
};

/**
 * Refills the one shared context before handing it over, so every field has to be set here or it
 * keeps the value of an earlier step.
 */
export function stepHeli(game: Game): void {
  const { heli, settings } = game;
  if (!heli) return;
  context.stage = stageOf(game);
  context.allowed = mayCome(game);
  context.tunnel = game.zone.tunnelK;
  context.nearMisses = game.run.nearMisses;
  context.menuSound = gameMusic(game) ? MENU_ROTOR * settings.musicVolume : 0;
  context.lite = settings.quality === 'low';
  // Null outside a running match, which is not the same as an empty list, where a match is on but
  // nobody near is hunted.
  context.others = switchOn('heli') && RUN_STATES.has(game.state) && game.online.match ? huntedOthers(game) : null;
  heli.update(game.tick.liveDt, context);
}
