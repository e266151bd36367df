// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { elById, isUnhidden } from '@/base/dom/elements';
import type { RunSummary } from '@/core/runSummary';
import { trHtml } from '@/shell/text/texts';
import { installPage } from '../../tests/support/game/page';
import { installAlertBlink } from './alerts/alertBlink';
import { showSummary } from './end/gameOverSummary';
import { addScreen, Hud, showScreen } from './Hud';
import { setRecMode } from './race/cleanScreen';
import { crashFlash, setFlash, showToast } from './race/Notices';
import { setDetector, setPhase, setPursuit, setTicker, updateHud } from './race/RaceWidgets';

let hud: Hud;
const text = (id: string) => elById(id).textContent;
const has = (id: string, className: string) => elById(id).classList.contains(className);
const wait = (ms: number) => vi.advanceTimersByTime(ms);

beforeEach(() => {
  vi.useFakeTimers();
  localStorage.clear();
  installPage();
  hud = new Hud();
});
afterEach(() => vi.useRealTimers());

describe('screens', () => {
  test.each([
    ['menu', ['menu']],
    ['modes', ['modes']],
    ['race', ['hud', 'controls']],
    ['pause', ['hud', 'pause']],
    ['gameover', ['gameover']],
  ] as const)('%s shows %j', (screen, shown) => {
    showScreen(hud, screen);
    const layers = ['menu', 'modes', 'hud', 'controls', 'pause', 'gameover'];
    expect(layers.filter((id) => isUnhidden(elById(id)))).toEqual(shown);
  });

  test('a screen that arrives after it was asked for shows at once, and leaves with the next', () => {
    const late = Object.assign(document.createElement('div'), { className: 'screen hidden' });
    showScreen(hud, 'modes');
    addScreen(hud, 'modes', late);
    expect(isUnhidden(late)).toBe(true);
    showScreen(hud, 'menu');
    expect(isUnhidden(late)).toBe(false);
  });

  test.each([
    ['btn-retry', 'onRetry'],
    ['btn-quit', 'onQuit'],
    ['btn-lights', 'onToggleLights'],
  ] as const)('#%s calls the %s that was bound later', (id, slot) => {
    hud.slots[slot] = vi.fn();
    elById(id).click();
    expect(hud.slots[slot]).toHaveBeenCalledOnce();
  });

  test('the headlights stop flashing when their key is let go in another window', () => {
    const onFlash = vi.fn();
    hud.slots.onFlash = onFlash;
    hud.lightGesture.down();
    wait(300);
    dispatchEvent(new Event('blur'));
    expect(onFlash.mock.calls).toEqual([[true], [false]]);
  });

  test('the clean screen is pointed out once, and its way out shows for three seconds', () => {
    const hinted = [1, 2].map(() => {
      showScreen(hud, 'pause');
      return has('btn-recmode-pause', 'is-new');
    });
    expect(hinted).toEqual([true, false]);
    setRecMode(hud, true);
    elById('rec-corner').click();
    wait(2999);
    expect(has('rec-exit', 'show')).toBe(true);
    wait(1);
    expect(has('rec-exit', 'show')).toBe(false);
  });
});

describe('instruments', () => {
  test('writes are rationed, but a stop, a new run and an empty tank show at once', () => {
    const shown = () => [
      text('hud-speed'),
      text('hud-distance'),
      elById('boost-bar').style.getPropertyValue('--nitro-fill'),
    ];
    const rules = { dualNitro: false, infiniteBoost: false };
    const car = { speed: 50, boost: 0.507, boost2: 0, boosting: false, rules };
    updateHud(hud, car, 1009);
    wait(16);
    updateHud(hud, { ...car, speed: 55, boost: 0.6 }, 1500);
    expect(shown()).toEqual(['180', '1,00 km', '0.5']);
    updateHud(hud, { ...car, speed: 0, boost: 0 }, 0);
    expect(shown()).toEqual(['0', '0 m', '0']);
    expect(document.querySelector('.ctrl.boost.empty')).not.toBeNull();
  });

  test('the ticker moves once in 50 m', () => {
    const seen = [1230, 1270, 1280].map((distanceM) => {
      setTicker(hud, 'Túnel', distanceM);
      return elById('ticker').querySelector('b')?.textContent;
    });
    expect(seen).toEqual(['1230 m', '1230 m', '1280 m']);
  });

  test.each([
    [null, 1, 'RDR', 0],
    ['Ka', 0.01, 'Ka', 1],
    ['laser', 0.9, 'RDR', 5],
  ])('the detector with band %s at %d', (band, strength, label, bars) => {
    setDetector(hud, true, 'K', 0.5);
    setDetector(hud, true, band, strength);
    expect([text('det-band'), elById('det-bars').querySelectorAll('.on').length]).toEqual([label, bars]);
  });

  test('the pursuit counts down, urges when the arrest is near, and blinks only while it shows', () => {
    showScreen(hud, 'race');
    setPursuit(hud, 0.5, 75, 2);
    expect([text('pursuit-time'), text('bust-hint')]).toEqual(['×2 1:15', 'Acelere! Não fique lento perto dela']);
    setPursuit(hud, 0.01, 4.2);
    expect([text('pursuit-time'), has('pursuit', 'danger')]).toEqual(['0:05', false]);

    installAlertBlink();
    const blue = [224, 2, 225].map((ms) => {
      wait(ms);
      return has('pursuit', 'gf-azul');
    });
    expect(blue).toEqual([false, true, false]);
  });

  test('the phase chip counts whole seconds, then is ready', () => {
    setPhase(hud, 0.4, 2.2);
    expect(text('phase-text')).toBe('3 s');
    setPhase(hud, 1, 0);
    expect(text('phase-text')).toBe('Atravessar pronto');
  });
});

describe('notices', () => {
  const toasts = () => [...elById('toast').children].map((line) => line.textContent);

  test('the three newest toasts stay, and a repeated one lives anew', () => {
    for (const message of 'abcd') showToast(hud, message);
    wait(3000);
    showToast(hud, 'd');
    expect(toasts()).toEqual(['b', 'c', 'd']);
    wait(100);
    expect(toasts()).toEqual(['d']);
  });

  test('only a race holds them in its HUD, which the pause hides', () => {
    const inHud = (screen: 'race' | 'pause') => {
      showScreen(hud, screen);
      return elById('hud').contains(elById('toast'));
    };
    expect([inHud('race'), inHud('pause'), inHud('race')]).toEqual([true, false, true]);
  });

  test('a name never becomes a tag', () => {
    const name = '<img src=x onerror=alert(1)>';
    showToast(hud, name);
    showToast(hud, trHtml('race.draftOf', { name }));
    setTicker(hud, name);
    expect(toasts()).toEqual([name, `Vácuo de ${name}`]);
    expect(hud.root.querySelector('img')).toBeNull();
  });

  test('the last flash wins, and its tint lasts through the game-over screen only', () => {
    setFlash(hud, 'near');
    crashFlash(hud);
    wait(50);
    showScreen(hud, 'gameover');
    expect(elById('flash').className).toBe('crash');
    showScreen(hud, 'menu');
    expect(elById('flash').className).toBe('');
  });
});

describe('summary', () => {
  const RUN: RunSummary = {
    reason: 'crash',
    distance: 2500,
    crashSpeed: 50,
    topSpeed: 60,
    nearMisses: 7,
    escapes: 0,
    best: 3000,
    newRecord: false,
  };
  const figures = () => ['go-distance', 'go-speed', 'go-topspeed', 'go-nearmiss', 'go-escapes'].map(text);

  test('a touch ends the count', () => {
    showSummary(hud, RUN);
    expect(figures()).toEqual(['0 m', '0 km/h', '0 km/h', '0', '0']);
    hud.screens.gameover.dispatchEvent(new Event('pointerdown'));
    expect(figures()).toEqual(['2,50 km', '180 km/h', '216 km/h', '7', '0']);
  });

  test('an earlier run stops writing when the next one ends', () => {
    showSummary(hud, RUN);
    wait(100);
    showSummary(hud, { ...RUN, reason: 'busted', distance: 80, nearMisses: 0 });
    wait(2000);
    expect([text('go-title'), ...figures()]).toEqual(['Preso!', '80 m', '180 km/h', '216 km/h', '0', '0']);
  });
});
