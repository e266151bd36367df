/** Directs the film step by step: which shot is on, and the cues that fall with it. */
import { msToKmh } from '@/base/maths';
import type { Game } from '@/core/Game';
import { softenSiren } from '@/core/graphics/sirenGlare';
import { snapRig } from '@/player/camera/CameraRig';
import { fovForAspect } from '@/player/camera/cameraStyles';
import { a11yState } from '@/shell/a11y/a11yState';
import { vibrate } from '@/shell/device';
import { registerTexts, trHtml } from '@/shell/text/texts';
import { clearCaption, flashScreen, setCinemaLook, setClimax, showCaption } from './FilmOverlay';
import { type FilmProps, fireLens, moveProps } from './filmScene';
import { FILM } from './filmScript';
import { awayShot, heroShot, passShot, placeAwayShot, portalShot, rearShot, sideShot } from './filmShots';
import { dropProps, NOT_YET, slowProgress, stopFilm, type TutorialFilm } from './TutorialFilm';
import { tunnelRidge } from './tunnelRidge';

// On each step filmFrame moves the props, sets the siren volume and lets directIntro or directExit
// pose the film's camera, which it then lends to the rig. The intro follows the distance driven up
// to the slow motion, and real seconds after it. The times and flags kept in the take choose the
// shot and hold each cue to one firing. When the intro hands over to play, that same step gives
// the camera back.
registerTexts({
  'film.radar': 'Radar<small>{kmh} km/h · a polícia viu você</small>',
  'film.go': 'Fuja!',
});

const HERO = { untilM: 150, mostS: 5.5 } as const;
/**
 * The last police car stands at 268 m, so the props are dropped past 408 m, which may be well into
 * the play phase.
 */
const PROPS_GONE_AT_M = Math.max(...FILM.policeAtM) + 140;
const RADAR_VIBRATION_MS = [30, 40, 30] as const;
const FLEE = { shake: 1.1, vibrationMs: 60, captionStaysMs: 900 } as const;
const SIREN = { faintest: 0.12, heardFromM: 220, leastInSlowMotion: 0.45 } as const;
const CALM_CLIMAX = 0.6;
/** How far away the world sounds. */
const FAR = { pass: 0.65, passRate: 1.6, portal: 0.55, away: 0.8, perBlackSecond: 0.15 } as const;
const WIDEST_FOV = 95;

/** Once a step, before the camera moves. */
export function filmFrame(game: Game): void {
  const { film, rig } = game;
  if (!film.active) return;
  if (film.props) passProps(game, film.props);
  film.sirenVol = film.phase === 'intro' ? sirenVolume(film, game.worldDistance) : -1;
  if (film.phase === 'intro') directIntro(game);
  else if (film.phase === 'exit') directExit(game);

  // Tested after the directors have run, because directIntro may just have set the phase to play.
  if (!film.cinema) {
    filmCamOff(game);
    return;
  }
  // Each shot writes its own fov on every step, so this adjustment starts from a fresh value and
  // cannot build up.
  film.cam.fov = Math.min(WIDEST_FOV, fovForAspect(film.cam.fov, rig.camera.aspect));
  rig.override = film.cam;
}

function filmCamOff({ film, rig, player }: Game): void {
  // This runs on every step of play, so it acts only while the film's camera is still on the rig
  // and leaves another override alone.
  if (rig.override !== film.cam) return;
  rig.override = null;
  snapRig(rig, player);
}

/**
 * Once the phase is off, filmFrame returns before it reaches filmCamOff, so stopFilm alone would
 * leave the rig on the film's camera.
 */
export function stopFilmAndCamera(game: Game): void {
  stopFilm(game.film);
  filmCamOff(game);
}

function passProps({ film, worldDistance, rig }: Game, props: FilmProps): void {
  // The clock counts real seconds, so the siren lights keep their pace in slow motion. Moving
  // comes first because softenSiren is given the new positions.
  moveProps(props, worldDistance, film.take.clock);
  for (const { siren, group } of props.police) if (siren) softenSiren(siren, group.position, rig.camera.position, true);
  if (worldDistance > PROPS_GONE_AT_M) dropProps(film);
}

function sirenVolume(film: TutorialFilm, distance: number): number {
  let nearestM = Number.POSITIVE_INFINITY;
  for (const at of FILM.policeAtM) nearestM = Math.min(nearestM, Math.abs(at - distance));
  // At 140 m the nearest car is 110 m off, which gives 1 - 110 / 220 = 0.5. At the start it is 250
  // m off and the floor of 0.12 holds.
  const byDistance = Math.max(SIREN.faintest, 1 - nearestM / SIREN.heardFromM);
  if (film.take.slowFrom === NOT_YET) return byDistance;
  // The floor climbs from 0.45 to 1 with the slow motion, 0.725 at half way, and stays at 1 during
  // the flight.
  return Math.max(byDistance, SIREN.leastInSlowMotion + (1 - SIREN.leastInSlowMotion) * slowProgress(film));
}

function directIntro({ film, worldDistance, player }: Game): void {
  const { take, cam } = film;
  const calm = a11yState.reduceMotion;
  // These three checks come before the choice of shot, so the step that starts the flight already
  // shows the rear shot, at zero seconds.
  if (take.slowFrom === NOT_YET && worldDistance >= FILM.slowFromM) take.slowFrom = take.t;
  if (!take.radarHit && worldDistance >= FILM.radarAtM) fireRadar(film, player.speed);
  if (take.fledAt === NOT_YET && slowProgress(film) === 1) flee(film, calm);

  if (take.fledAt !== NOT_YET) {
    take.shot = 'rear';
    rearShot(cam, player.x, take.t - take.fledAt, calm);
    if (take.t - take.fledAt >= FILM.fleeS) handOver(film);
  } else if (take.slowFrom !== NOT_YET) {
    take.shot = 'pass';
    slidePast(film, player.x, calm);
  } else if (worldDistance < HERO.untilM && take.t < HERO.mostS) {
    take.shot = 'hero';
    heroShot(cam, player.x, take.t, calm);
  } else {
    take.shot = 'side';
    clearCaption(film.overlay, 'road');
    sideShot(cam, player.x, worldDistance);
  }
}

function fireRadar({ take, overlay, props }: TutorialFilm, speed: number): void {
  take.radarHit = true;
  showCaption(overlay, 'radar', trHtml('film.radar', { kmh: Math.round(msToKmh(speed)) }), true);
  flashScreen(overlay);
  if (props) fireLens(props);
  vibrate(RADAR_VIBRATION_MS);
}

function slidePast(film: TutorialFilm, x: number, calm: boolean): void {
  const progress = slowProgress(film);
  passShot(film.cam, x, progress, film.take.clock, calm);
  setClimax(film.overlay, calm ? Math.min(CALM_CLIMAX, progress) : progress);
  // The muffling is complete at a progress of 0.625, which is 2.25 s into the 3.6 s.
  film.host.setFar(FAR.pass * Math.min(1, FAR.passRate * progress));
}

function flee({ take, overlay, host }: TutorialFilm, calm: boolean): void {
  // Setting this time ends holdChase and keeps flee from running a second time.
  take.fledAt = take.t;
  setClimax(overlay, 0);
  host.setFar(0);
  if (!calm) host.shake(FLEE.shake);
  showCaption(overlay, 'go', trHtml('film.go'), true);
  vibrate(FLEE.vibrationMs);
  host.onFlee();
}

function handOver(film: TutorialFilm): void {
  film.phase = 'play';
  setCinemaLook(film.overlay, false);
  // The key spares a caption that has replaced this one by the time the delay is over.
  setTimeout(() => clearCaption(film.overlay, 'go'), FLEE.captionStaysMs);
}

function directExit({ film, world, worldDistance, player, tick }: Game): void {
  const { take, cam, host } = film;
  // Negative while the tunnel's mouth is still ahead of the car.
  const portalZ = worldDistance - film.tunnelAt;
  if (take.t < FILM.portalS) {
    take.shot = 'portal';
    host.setFar(FAR.portal);
    portalShot(cam, player.x, portalZ);
    return;
  }
  const heli = host.heliPos();
  // Must be read before the shot is overwritten: the camera is placed and the ridge staged on the
  // first away step alone.
  const cut = take.shot !== 'away';
  take.shot = 'away';
  host.setFar(Math.min(1, FAR.away + FAR.perBlackSecond * Math.max(0, take.t - FILM.blackFromS)));
  if (cut) {
    placeAwayShot(cam, heli, portalZ);
    film.ridge = tunnelRidge(world.kit);
    host.stage(film.ridge);
  }
  film.ridge?.position.setZ(portalZ);
  // Dividing by the time factor undoes the slow motion, so the camera turns at its real pace.
  // Infinity makes it face its subject at once.
  awayShot(cam, heli, portalZ, cut ? Number.POSITIVE_INFINITY : tick.dt / take.k);
}
