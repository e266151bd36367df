// The HUD's alerts in their places, over a painted road. It reports whatever an alert covers.
import { createRankGoal } from '@/account/boards/boardLoading';
import { elById, setShown } from '@/base/dom/elements';
import { setHtml } from '@/base/dom/html';
import { oneOf } from '@/base/fields';
import { nextFrame } from '@/base/frames';
import { Onboarding, startCoach } from '@/coach/Onboarding';
import '@/coach/tips/tipsTexts';
import { radarCue, radioCue, sirenCue } from '@/hud/a11yCues';
import { seenBox } from '@/hud/alerts/alertBoxes';
import { installAvisos } from '@/hud/alerts/alertLayout';
import { setAvisosLevel, setRadioAlertMode } from '@/hud/alerts/alertModes';
import { setHudStyle } from '@/hud/alerts/alertStrip';
import { ALERT_KINDS, HUD_PART_SELECTORS, ROAD_BOX } from '@/hud/alerts/alertTable';
import type { Box } from '@/hud/alerts/freePlaces';
import { runDist, setDistCounter } from '@/hud/distance/counterSlot';
import { Hud, setBest, showScreen } from '@/hud/Hud';
import { HeliChip } from '@/hud/race/HeliChip';
import { bigPopup, nearMiss, showToast } from '@/hud/race/Notices';
import * as widgets from '@/hud/race/RaceWidgets';
import { setHudScale } from '@/hud/touch/hudScale';
import { FreeRoomBoard } from '@/online/screens/FreeRoomBoard';
import { setA11y } from '@/shell/a11y/a11yState';
import { tr, trHtml } from '@/shell/text/texts';
import type { Scene, SceneParams } from '../../scene';
import { showBarePage } from '../../screens/backdrop';
import { measuredCar } from '../../screens/measuredCar';
import { RANKING } from '../../screens/ranking';

/**
 * A HUD is built, given its settings and filled by the chosen entry of MOMENTS. Its animations are
 * then held still, and survey() measures the alerts against the road, the car, each other and the
 * remaining HUD parts. The order matters: settings come before the messages, and measuring comes
 * last, when nothing moves any more. The result names the alerts still waiting and the overlaps
 * found.
 */
const DISTANCE_M = 12_480;
/** In shares of the screen, as `ROAD_BOX` is: the player's car, which no painted road has. */
const CAR_BOX = { x: 0.45, y: 0.72, r: 0.55, b: 0.93 } as const;
/** A moment at which every passing message is fully there. */
const FROZEN_AT_MS = 520;
/** For the layout's passes, and for a tick of the icon strip. */
const SETTLES_MS = 300;

/**
 * The board is updated with the same distance that the HUD shows, so the two agree.
 */
function showGoal(hud: Hud): void {
  const board = createRankGoal(hud);
  board.start(RANKING, null);
  board.update(1, DISTANCE_M);
}

/**
 * Entries build on each other: `all` and `lesson` first run `chase` and then add to it, so a
 * change to `chase` shows in three moments.
 */
const MOMENTS: Record<string, (hud: Hud, params: SceneParams) => void> = {
  calm: () => {},
  race(hud) {
    widgets.setDetector(hud, true, 'K', 0.5);
    widgets.setTicker(hud, 'Túnel Boa Vista', 1230);
    widgets.setZoneChip(hud, tr('race.zone.nolimit'), 'autobahn');
    showGoal(hud);
    nearMiss(hud, 3);
  },
  chase(hud) {
    widgets.setDetector(hud, true, 'Ka', 1);
    widgets.setPursuit(hud, 0.34, 42, 2);
    widgets.setRearAlert(hud, tr('race.cop.rear', { m: 12 }), 'police', true);
    new HeliChip().show('active', 0.6);
    showGoal(hud);
    bigPopup(hud, tr('race.cop.backup'), tr('race.cop.backupSub'), 'police');
    sirenCue(true, 0.7, -3 / 8, -10);
    radarCue('Ka');
    radioCue('Suspeito em alta velocidade, todas as unidades.');
  },
  all(hud, params) {
    MOMENTS.chase(hud, params);
    widgets.setTicker(hud, 'Túnel Boa Vista', 1230);
    widgets.setZoneChip(hud, tr('race.zone.nolimit'), 'autobahn');
    widgets.setPhase(hud, 0.4, 2.2);
    widgets.setLookBack(hud, tr('race.lookBack'));
    widgets.showHighway(hud, 'Serra Azul', tr('race.hw.n', { n: 2 }));
    // Two toasts in a row, to have more than one asking for room at once.
    showToast(hud, trHtml('race.hw.done'));
    showToast(hud, trHtml('race.lights.night'));
    setHtml(elById('tip-text'), trHtml('dica.race.blitz'));
    setShown(elById('tip'), true);
  },
  lesson(hud, params) {
    // The lesson reports its steps and rewards to callbacks, which do nothing here, since there is
    // no game to act on them.
    const ignore = (): void => {};
    const onb = new Onboarding({
      onStep: ignore,
      onFillBoost: ignore,
      onFlash: ignore,
      onDone: ignore,
      onUnlock: ignore,
    });
    onb.armed = true;
    startCoach(onb, { manual: false, steerMode: 'buttons', device: 'touch', chase: true, film: true });
    MOMENTS.chase(hud, params);
    showToast(hud, trHtml('race.lights.night'));
  },
  free(_, params) {
    const board = new FreeRoomBoard();
    // A count above the length of RANKING simply gives the whole list. A guest is passed as null
    // in place of a name.
    board.start(RANKING.slice(0, params.number('entries', RANKING.length)), params.flag('guest') ? null : 'Ana');
    board.update(1, params.number('life', DISTANCE_M), params.number('pilots', 20));
  },
};

async function applySettings(hud: Hud, params: SceneParams): Promise<void> {
  setA11y('captions', params.flag('captions'));
  // The parameter is a percentage and the setter takes a factor: 80 becomes 0.8.
  setHudScale(params.number('scale', 100) / 100);
  setAvisosLevel(oneOf(params.text('avisos', ''), ['discretos', 'minimos'], 'normal'));
  setRadioAlertMode(oneOf(params.text('which', ''), ['key', 'min'], 'all'));
  setHudStyle(params.flag('icons') ? 'simple' : 'default');
  const km = params.number('km', -1);
  // The default of -1 means no counter, while km=0 still turns it on. The next call takes metres,
  // so 12.5 is passed as 12500.
  await setDistCounter(hud, km >= 0, params.text('unit', 'm') === 'km' ? 'km' : 'm');
  runDist(hud, km * 1000, false);
}

/**
 * Repeats on every frame for 300 ms, because the layout may start further animations while it
 * settles. One pass would miss those.
 */
async function freeze(): Promise<void> {
  for (const until = performance.now() + SETTLES_MS; performance.now() < until; await nextFrame()) {
    for (const animation of document.getAnimations()) {
      // Transitions and animations started from script are cancelled, which leaves the element in
      // its plain style. Those from style sheets are paused instead, as a message may be visible
      // only during its animation.
      if (!(animation instanceof CSSAnimation)) animation.cancel();
      else animation.pause();
      // A cancelled animation is idle, and giving it a time would bring it back into effect. The
      // check limits this to the paused ones.
      if (animation.playState === 'paused') animation.currentTime = FROZEN_AT_MS;
    }
  }
}

/** The alerts that wait for room, and every pair of an alert and something under it. */
function survey(): { waiting: string[]; covered: string[] } {
  const nameOf = (element: Element): string => element.id || element.classList[0];
  // The selectors are joined into one query, so an element that matches several is listed once.
  // Elements for which seenBox gives nothing are dropped.
  const seen = (selectors: readonly string[], within: ParentNode) =>
    [...within.querySelectorAll<HTMLElement>(selectors.join())].flatMap((element) => {
      const box = seenBox(element);
      return box ? [{ name: nameOf(element), box }] : [];
    });
  const { hud, ids, controls } = HUD_PART_SELECTORS;
  // Turns shares of the screen into pixels, the unit of the other boxes. On a screen 1000 wide,
  // 0.45 becomes 450.
  const onScreen = ({ x, y, r, b }: Box): Box => ({
    x: x * innerWidth,
    y: y * innerHeight,
    r: r * innerWidth,
    b: b * innerHeight,
  });
  const alerts = seen(
    ALERT_KINDS.map(({ selector }) => selector),
    elById('hud'),
  );
  // The alerts are among the others too, so two that overlap are reported twice, once from each
  // side.
  const others = [
    { name: 'road', box: onScreen(ROAD_BOX) },
    { name: 'car', box: onScreen(CAR_BOX) },
    ...alerts,
    ...seen([...hud, ...controls, ...ids.map((id) => `#${id}`)], document),
  ];
  // The identity test keeps an alert from meeting its own box. Edges that only touch don't count:
  // one box ending at 100 and another starting at 100 are apart.
  const meet = (a: Box, b: Box): boolean => a !== b && a.x < b.r && a.r > b.x && a.y < b.b && a.b > b.y;
  return {
    waiting: [...document.querySelectorAll('.av-wait')].map(nameOf),
    covered: alerts.flatMap((alert) =>
      others.filter(({ box }) => meet(alert.box, box)).map(({ name }) => `${alert.name} on ${name}`),
    ),
  };
}

export default {
  about: `Alerts and boards: moment (${Object.keys(MOMENTS).join(', ')}), avisos, which, icons, captions, scale, km, unit`,
  async show(params) {
    await showBarePage();
    await document.fonts.ready;
    const hud = new Hud();
    installAvisos();
    await applySettings(hud, params);
    setBest(hud, 18_200);
    showScreen(hud, 'race');
    // Comes before the moment, which then adds its messages to a HUD that already has its numbers.
    widgets.updateHud(hud, measuredCar({ speed: 59.4, boost: 0.68 }), DISTANCE_M);
    MOMENTS[params.text('moment', 'all')](hud, params);
    await freeze();
    await document.fonts.ready;
    // A font that arrives late can change sizes and set the layout moving again, so everything is
    // held still a second time before measuring.
    await freeze();
    return survey();
  },
} satisfies Scene;
