// The game's screens in chosen states, over a painted road instead of the 3D game.
import { elById, setShown } from '@/base/dom/elements';
import { html, setHtml } from '@/base/dom/html';
import { nextFrame } from '@/base/frames';
import type { RunSummary } from '@/core/runSummary';
import { setCloseLine, setOnlineResult, showSummary } from '@/hud/end/gameOverSummary';
import { Hud, setBest, showScreen } from '@/hud/Hud';
import { bigPopup, nearMiss, showCount, showToast } from '@/hud/race/Notices';
import {
  setDetector,
  setLookBack,
  setPhase,
  setPursuit,
  setRearAlert,
  setTicker,
  setZoneChip,
  showHighway,
  updateHud,
} from '@/hud/race/RaceWidgets';
import { installKeyboardHint } from '@/player/input/keyboardHint';
import { showXpEnd, type XpGain } from '@/progress/levels/popups/xpEnd';
import { watchPauseExtras } from '@/shell/menu/visClasses';
import { tr, trHtml } from '@/shell/text/texts';
import type { Scene } from '../../scene';
import { showBarePage } from '../../screens/backdrop';
import { measuredCar } from '../../screens/measuredCar';

/**
 * The distance equals the best and newRecord is true, so the summary shows one coherent record
 * run. The busted state spreads this object and overrides those fields together.
 */
const RUN: RunSummary = {
  reason: 'crash',
  distance: 21_640,
  crashSpeed: 52,
  topSpeed: 68.3,
  nearMisses: 38,
  escapes: 2,
  best: 21_640,
  newRecord: true,
};
/**
 * The experience lies between a and b on both sides of the gain: 10,900 within 10,000 to 11,200,
 * then 11,640 within 11,200 to 12,600. The b of level 11 is the a of level 12, so the 740 points
 * gained cross exactly one threshold. Keep that when changing the numbers.
 */
const LEVEL_GAINED: XpGain = {
  before: { n: 11, xp: 10_900, a: 10_000, b: 11_200 },
  after: { n: 12, xp: 11_640, a: 11_200, b: 12_600 },
  rows: [
    {
      l: 13,
      st: 'locked',
      p: [
        { k: 'gold', n: 500 },
        { k: 'x2', min: 90 },
      ],
    },
  ],
};
/** A moment at which every passing message is fully there. */
const FROZEN_AT_MS = 520;
/**
 * CSS animation names that freezeAnimations runs to their end instead of stopping midway, since a
 * screen caught at 520 ms of its entrance could still be half in place. They need a finite length,
 * because finish() throws on an endless animation.
 */
const ENTRANCES = ['arrive', 'sweep'];

/**
 * The base for the states that play on the road: it puts up the race screen first and then fills
 * its gauges from a made-up car, so callers add their own notices afterwards.
 */
function race(hud: Hud, burning = false): void {
  showScreen(hud, 'race');
  updateHud(hud, measuredCar({ speed: 59.4, boost: 0.68, boosting: burning }), 12_480);
}

/**
 * The keys are the values of the state parameter, and show's about text lists them from here, so a
 * new entry needs no second registration.
 */
const STATES: Record<string, (hud: Hud) => void> = {
  boot: () => setShown(elById('boot'), true),
  lobby: (hud) => showScreen(hud, 'menu'),
  modes: (hud) => showScreen(hud, 'modes'),
  hyper(hud) {
    showScreen(hud, 'modes');
    // This panel belongs to the modes screen, so that screen is chosen first and the panel is
    // opened on top of it.
    setShown(elById('modes-hyper'), true);
  },
  countdown(hud) {
    showScreen(hud, 'race');
    updateHud(hud, measuredCar({ speed: 0, boost: 1, boost2: 0.5 }), 0);
    showHighway(hud, 'Serra Azul', tr('race.hw.n', { n: 1 }));
    showCount(hud, '3');
  },
  race(hud) {
    race(hud, true);
    setDetector(hud, true, 'K', 0.5);
    setTicker(hud, 'Túnel Boa Vista', 1230);
    setZoneChip(hud, tr('race.zone.nolimit'), 'autobahn');
    showToast(hud, trHtml('race.hw.done'));
    nearMiss(hud, 3);
  },
  chase(hud) {
    race(hud);
    setDetector(hud, true, 'Ka', 1);
    setPursuit(hud, 0.34, 42, 2);
    setRearAlert(hud, tr('race.cop.rear', { m: 12 }), 'police', true);
    bigPopup(hud, tr('race.cop.backup'), tr('race.cop.backupSub'), 'police');
  },
  lookback(hud) {
    race(hud);
    setPhase(hud, 0.4, 2.2);
    setLookBack(hud, tr('race.lookBack'));
    setRearAlert(hud, tr('race.rival.coming', { name: 'Nando GT' }));
    showToast(hud, trHtml('race.threeFingers'));
  },
  pause(hud) {
    race(hud);
    showScreen(hud, 'pause');
  },
  pauseExtras(hud) {
    // Goes through the table to reuse the pause state, which itself starts from the race, so the
    // extras are laid over a complete pause screen.
    STATES.pause(hud);
    watchPauseExtras();
    const extras = html`<p class="plate"><small>Sala</small><b>K7QD</b></p><button class="btn">Convidar</button>`;
    for (const column of elById('pause').querySelectorAll('.pause-extra')) setHtml(column, extras);
  },
  gameover: (hud) => showSummary(hud, RUN),
  level(hud) {
    showSummary(hud, RUN);
    setCloseLine(hud, trHtml('race.end.close', { m: 340 }));
    showXpEnd(elById('go-close'), LEVEL_GAINED);
    elById('go-xp').dispatchEvent(new Event('pointerdown'));
  },
  busted(hud) {
    // 17,860 stays below the best of 18,200, which is why newRecord has to be false here. The same
    // best is given to the HUD in show.
    showSummary(hud, { ...RUN, reason: 'busted', distance: 17_860, best: 18_200, newRecord: false });
    setCloseLine(hud, trHtml('race.end.close', { m: 340 }));
    setOnlineResult(hud, tr('race.res.hyper'));
  },
};

/**
 * Running CSS animations are held at 520 ms on their own timeline, delay included. Entrances go to
 * their end, and so does everything that is no CSS animation, such as a transition, so nothing is
 * caught between two styles.
 */
function freezeAnimations(): void {
  for (const animation of document.getAnimations()) {
    if (animation instanceof CSSAnimation && !ENTRANCES.includes(animation.animationName)) {
      animation.pause();
      animation.currentTime = FROZEN_AT_MS;
    } else {
      animation.finish();
    }
  }
}

/** Over a few frames, since flashes and the highway's sign start late. */
async function freeze(hud: Hud): Promise<void> {
  // The method is optional, so a state that left no summary to skip passes straight on.
  hud.skipSummary?.();
  // An animation born after one pass is caught by the next. Repeating is harmless for those
  // already held, as they are paused and set to the same time again. The wait comes after each
  // pass, so the last one is also followed by a frame.
  for (let frame = 0; frame < 4; frame++) {
    freezeAnimations();
    await nextFrame();
  }
}

export default {
  about: `One screen without the 3D game: state (${Object.keys(STATES).join(', ')}), a11y (such as text-xl), cor`,
  // The root's class and colour are set before the page and the HUD are built, so both start under
  // them. The state runs once the HUD has its best distance, and freezing comes last because it
  // acts on the animations the state has started.
  async show(params) {
    const root = document.documentElement;
    root.classList.add(`a11y-${params.text('a11y', 'none')}`);
    root.dataset.uicor = params.text('cor', '');
    await showBarePage();
    installKeyboardHint();
    const hud = new Hud();
    setBest(hud, 18_200);
    STATES[params.text('state', 'lobby')](hud);
    await freeze(hud);
  },
} satisfies Scene;
