/** Joins the coach and the film to each other, to the road and to the lobby. */
import { elById } from '@/base/dom/elements';
import type { Game } from '@/core/Game';
import { isBetweenRuns } from '@/core/gameStates';
import { prepareForRoute } from '@/core/race/road/roadSpecials';
import { showToast } from '@/hud/race/Notices';
import { releasePlayer } from '@/online/queue/releasePlayer';
import { addShake } from '@/player/camera/cameraShake';
import { scriptTunnel } from '@/road/route/tutorialHighway';
import { registerTexts, trHtml } from '@/shell/text/texts';
import { funnelRunEnd } from '@/site/funnelSteps';
import { setFar } from '@/sound/world/muffleStage';
import { glueChaser, startChaser } from '@/traffic/police/PoliceChaser';
import { bindRaceButton } from '../coachBox';
import { addRace, applyMenu, markSeen } from '../firstRun';
import { type CoachHost, finishFilm, pass, skipCoach, toggleKeys } from '../Onboarding';
import { type CoachStep, NEW_ENTRIES, ONB_CHASE_HOLD } from '../onboardState';
import { endTreino } from '../training/TreinoRun';
import { stopFilmAndCamera } from './filmDirection';
import { type FilmHost, NOT_YET, skipExit, slowForLesson } from './TutorialFilm';

registerTexts({
  'race.unlockAll': '<strong>Tudo liberado!</strong> Multiplayer, Garagem e Loja já estão no menu',
  'race.tutLeave': 'Saia da corrida para repetir o tutorial',
});

const TUNNEL_AHEAD = { leastM: 1500, seconds: 30 } as const;
const UNLOCK_TOAST_AFTER_MS = 600;

export function filmHost(game: Game): FilmHost {
  return {
    stage(object) {
      game.scene.add(object);
      prepareForRoute(game, object);
    },
    heliPos: () => game.heli?.ownPos() ?? null,
    setPitch(pitch) {
      game.audio.timeWarp = pitch;
    },
    setFar: (far) => setFar(game.audio, far),
    shake: (amount) => addShake(game.rig, amount),
    onFlee: () => setPoliceOnTail(game, true),
    onSkip: () => (game.film.phase === 'exit' ? skipExit(game.film) : skipCoach(game.onb)),
    onExitDone: () => endTutorialFilm(game),
  };
}

export function coachHost(game: Game): CoachHost {
  return {
    onStep: (step, demo) => stageStep(game, step, demo),
    onFillBoost() {
      game.player.boost = 1;
    },
    onFlash: (on) => game.hud.slots.onFlash(on),
    onDone(wasReplay) {
      if (wasReplay) leaveAfterThisStep(game);
    },
    onUnlock: () => setTimeout(() => showToast(game.hud, trHtml('race.unlockAll')), UNLOCK_TOAST_AFTER_MS),
  };
}

export function bindOnboarding(game: Game): void {
  const { onb } = game;
  applyMenu(onb);
  bindRaceButton(elById('coach-skip'), () => skipCoach(onb));
  bindRaceButton(elById('coach-keys-btn'), () => toggleKeys(onb));
  addEventListener('corvena:tutorial', () => repeatTutorial(game));
  for (const id of Object.keys(NEW_ENTRIES)) {
    document.getElementById(id)?.addEventListener('click', () => markSeen(onb, id));
  }
}

export function repeatTutorial(game: Game): void {
  if (game.starter.starterOpen || !isBetweenRuns(game.state) || game.online.match) {
    showToast(game.hud, trHtml('race.tutLeave'));
    return;
  }
  if (!releasePlayer(game)) return;
  // From the summary of a training or a live, the next start would be another one.
  endTreino(game.treino);
  game.streamer.toMenu();
  game.onb.armed = true;
  game.commands.startMode('chase');
}

/** What the film adds to a lesson. */
function stageStep(game: Game, step: CoachStep, demo: boolean): void {
  const { film, onb } = game;
  if (!film.active) return;
  if (step === 'go') {
    if (!onb.filmEnd) stopFilmAndCamera(game);
    return;
  }
  if (step === 'chase' && !demo) setPoliceOnTail(game, false);
  // The last two lessons are a flight, and are shown at full speed.
  if (!demo || (step !== 'chase' && step !== 'heli')) slowForLesson(film, demo);
  if (step === 'heli' && film.tunnelAt === NOT_YET) stageEscape(game);
}

function setPoliceOnTail({ chase, traffic, player }: Game, inView: boolean): void {
  if (!chase.active) startChaser(chase, traffic, player);
  glueChaser(chase, ONB_CHASE_HOLD, inView);
}

/** A player who has used up the tutorial's highway finds no place for a tunnel, and is let off this lesson. */
function stageEscape({ film, onb, route, worldDistance, player, heli }: Game): void {
  const aheadM = Math.max(TUNNEL_AHEAD.leastM, player.speed * TUNNEL_AHEAD.seconds);
  film.tunnelAt = scriptTunnel(route, worldDistance + aheadM);
  if (film.tunnelAt === NOT_YET) pass(onb, 'heli');
  else heli?.summon();
}

/** Behind the black, the lobby takes the road's place; the film's end then lifts it. */
function endTutorialFilm({ onb, commands, run }: Game): void {
  funnelRunEnd(run.raceTime);
  if (!onb.replay) addRace(onb);
  finishFilm(onb);
  commands.toMenu();
}

/** The coach finishes in the middle of a step, which must not find the road gone. */
function leaveAfterThisStep(game: Game): void {
  const { run } = game;
  setTimeout(() => game.run === run && game.state !== 'menu' && game.commands.toMenu());
}
