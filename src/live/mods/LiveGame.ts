/**
 * The live modifiers as a race shows them: what is in force is read from `liveState`, and everything that it does to
 * the screen, the sound and the road is here. One exists for the life of the page, from its first use on.
 */
import { Group } from 'three';
import { html, stripMarkup } from '@/base/dom/html';
import type { RawRecord } from '@/base/fields';
import { lazyUi } from '@/base/loading/lazyUi';
import type { Game } from '@/core/Game';
import { placeInRun } from '@/core/gameQueries';
import { GEM_ICON_HTML } from '@/economy/currency';
import { showToast } from '@/hud/race/Notices';
import { onA11yChange } from '@/shell/a11y/a11yState';
import { dataText } from '@/shell/text/dataTexts';
import { fmtNumber } from '@/shell/text/formats';
import { onLangChange, registerTexts, tr, trHtml } from '@/shell/text/texts';
import { applyLiveState, refreshLive } from '../liveClient';
import { LIVE_REACTIONS } from '../liveMods';
import type { LiveEffect, LiveItemNews, LiveModId } from '../liveRecords';
import { activeLiveMods, clearRoomLive, findLiveMod, liveCan, liveCeoIds, onLiveChange } from '../liveState';
import { CarMarks, clearMarks, updateCrowns, updateInfRings, watchCrown } from './crownsAndRings';
import { clearGifts, GiftRain, updateGifts } from './items/giftRain';
import { clearItems, onItem, RoomItems, updateItems } from './items/roomItems';
import { hornFanfare } from './liveCues';
import { announceNew, greetRun, LiveNews } from './liveNews';
import {
  calmWashes,
  clearLiveLayer,
  emoteBubble,
  glitchOverlay,
  lavaOverlay,
  liveBanner,
  neonOverlay,
} from './liveOverlay';
import { championParty, confettiBurst, fireworkBurst, heartsRise } from './liveParty';
import { modsApply, myPid } from './liveRace';
import { RoadFx, updateEventFx } from './roadFx';
import { SparkTrails } from './sparkTrails';
import { StatusStrip, syncHud } from './statusStrip';
import { Repaint, restorePaint, updatePaint } from './trafficRepaint';
import { warmSamples } from './warmSamples';
import { LiveWorldFx } from './worldFx/LiveWorldFx';

registerTexts({
  'online.live.ceo': 'O CEO está na sala<small>Fica de olho: coisas engraçadas podem acontecer</small>',
});

/** What a live modifier has added to a run. */
export interface LiveEarning {
  /** How much it was. */
  n: number;
  cur: string;
  /** The show that it belongs to. */
  evt: string;
  name: string;
}

const TICK_S = 0.5;
const HORN = { volume: 0.09, icon: '📯' } as const;
const GLITCH_FIRST_S = 4;
const CROWN_LOOK_MS = 1000;

export class LiveGame {
  /** Holds everything that the layer puts on the road. Something at road distance d stands at z = distance − d. */
  readonly group = new Group();
  /** Seconds of driving, or of anything else that moves the scene. */
  clock = 0;
  /** The modifiers in force, read twice a second. */
  readonly onSet = new Set<LiveModId>();
  /** Seconds until that. */
  uiT = 0;

  /** The washes that are over the picture. */
  neonShown = false;
  glitchShown = false;
  lavaShown = false;
  /** Seconds of glitch until the picture jumps. */
  glitchT = GLITCH_FIRST_S;

  readonly strip = new StatusStrip();
  readonly news = new LiveNews();
  /** The player knows that a CEO is in the room; and will, as soon as they drive. */
  toldCeo = false;
  ceoBanner = false;
  /** The other cars ahead at the last count; −1 before the first. */
  remotesAhead = -1;

  readonly world = new LiveWorldFx(this.group);
  readonly roadFx = new RoadFx();
  readonly trails = new SparkTrails();
  readonly marks = new CarMarks();
  readonly repaint = new Repaint();
  readonly gifts = new GiftRain();
  readonly items = new RoomItems(this.group);
  /** For whoever the room lets act, which is hardly anybody. */
  private readonly tray = lazyUi(
    () => import('./tray/staffTray'),
    ({ StaffTray }) => new StaffTray(this.game),
    ['hide', 'hearAsk'],
  );
  /** What may appear later, so that its shaders are ready by then. */
  private readonly samples = warmSamples();

  constructor(readonly game: Game) {
    this.group.name = 'live';
    this.group.add(this.trails.sparkPts, this.samples);
    game.scene.add(this.group);
    onLiveChange(() => this.changed());
    onA11yChange(calmWashes);
    onLangChange(() => {
      this.strip.lastHudKey = '';
    });
    setInterval(() => {
      if (!document.hidden) watchCrown(this);
    }, CROWN_LOOK_MS);
  }

  /** Shows all that the layer can put on the road while `draw` hands it to the GPU. */
  warmDraw(draw: () => void): void {
    const shown = this.group.visible;
    this.group.visible = this.samples.visible = true;
    this.world.showAll();
    try {
      draw();
    } finally {
      this.group.visible = shown;
      this.samples.visible = false;
      this.world.clear();
    }
  }

  /** In every step outside the menu, with the seconds by which the scene moves on. */
  update(dt: number): void {
    this.clock += dt;
    const running = modsApply(this.game);
    this.uiT -= dt;
    if (this.uiT <= 0) this.tick(running);
    this.updateRoad(dt, running);
    this.countOvertakes(running);
  }

  private updateRoad(dt: number, running: boolean): void {
    const distance = placeInRun(this.game);
    updateGifts(this, dt, distance, running);
    updateCrowns(this, dt, distance);
    updateEventFx(this, dt, distance, running);
    updateInfRings(this);
    this.trails.updateSparks(dt, distance);
    updatePaint(this);
    updateItems(this, dt, distance, running);
  }

  private tick(running: boolean): void {
    this.uiT = TICK_S;
    this.readMods();
    this.wash(running);
    syncHud(this.strip, running);
    if (!this.ceoBanner || !running) return;
    this.ceoBanner = false;
    liveBanner(trHtml('online.live.ceo'), 'ceo');
  }

  private readMods(): void {
    this.onSet.clear();
    for (const { mod } of activeLiveMods()) this.onSet.add(mod);
    this.gifts.rain = findLiveMod('gift_rain');
  }

  private wash(running: boolean): void {
    const neon = running && this.onSet.has('neon_night');
    const glitch = running && this.onSet.has('glitch');
    const lava = running && this.onSet.has('lava_road');
    if (neon !== this.neonShown) neonOverlay(neon);
    if (glitch !== this.glitchShown) glitchOverlay(glitch);
    if (lava !== this.lavaShown) lavaOverlay(lava);
    this.neonShown = neon;
    this.glitchShown = glitch;
    this.lavaShown = lava;
  }

  private countOvertakes(running: boolean): void {
    if (!running || !this.onSet.has('confetti_pass')) return;
    const distance = placeInRun(this.game);
    let ahead = 0;
    for (const { st, showD } of this.game.remotes.cars) if (st === 'run' && showD > distance) ahead++;
    if (ahead < this.remotesAhead) confettiBurst('small');
    this.remotesAhead = ahead;
  }

  /** What is in force, or who is in the room, has changed. */
  private changed(): void {
    this.uiT = 0;
    announceNew(this);
    if (liveCan()) void this.tray.ui.sync();
    else void this.tray.ui.hide();
  }

  /** Every run but a training and a career's fase. */
  raceStart(): void {
    clearGifts(this);
    this.gifts.caughtBy.clear();
    this.gifts.rainT = 0;
    this.remotesAhead = -1;
    void refreshLive();
    this.changed();
    greetRun();
  }

  /** The player is back in the menu. */
  raceEnd(): void {
    clearGifts(this);
    clearItems(this);
    clearLiveLayer();
    this.world.clear();
    this.trails.clear();
    restorePaint(this);
    void this.tray.ui.hide();
    this.roadFx.boostWas = false;
    this.neonShown = this.glitchShown = this.lavaShown = false;
    syncHud(this.strip, false);
  }

  leaveRoom(): void {
    clearItems(this);
    clearMarks(this);
    clearRoomLive();
    this.toldCeo = this.ceoBanner = false;
  }

  /** The relay tells what is on in the room, and who may do what there. */
  onRoom(state: RawRecord): void {
    const before = liveCeoIds();
    applyLiveState(state);
    const others = liveCeoIds().filter((id) => id !== myPid(this.game));
    if (others.length > 0 && (!this.toldCeo || others.some((id) => !before.includes(id)))) {
      this.toldCeo = this.ceoBanner = true;
    }
  }

  onItem(news: LiveItemNews): void {
    onItem(this, news);
  }

  onChat(name: string, text: string): void {
    void this.tray.ui.hearAsk(name, text);
  }

  /** Staff or a host fires an effect for everybody in the room. */
  onFx({ fx, n, e = 0 }: LiveEffect): void {
    const name = stripMarkup(n);
    if (fx === 'confetti') confettiBurst();
    else if (fx === 'fireworks') fireworkBurst();
    else if (fx === 'hearts') heartsRise();
    else if (fx === 'emote') emoteBubble(LIVE_REACTIONS[e], name);
    else {
      hornFanfare(this.game.audio, HORN.volume);
      emoteBubble(HORN.icon, name);
    }
  }

  /** The player may not do what they have asked for. */
  onErr(text: string): void {
    if (text) showToast(this.game.hud, stripMarkup(text));
  }

  onNearMiss(): void {
    if (this.onSet.has('confetti_pass')) confettiBurst('small');
  }

  /** Of a street rival. */
  onPass(): void {
    if (this.onSet.has('confetti_pass')) confettiBurst('small');
  }

  /** Of a match. */
  onWin(): void {
    if (this.onSet.has('champion')) championParty();
  }

  /** The gifts caught in this run, by the `id` of their rain. */
  get caught(): Record<string, number> | undefined {
    const { caughtBy } = this.gifts;
    return caughtBy.size > 0 ? Object.fromEntries(caughtBy) : undefined;
  }

  /** They are told once. */
  takeCaught(): Record<string, number> | undefined {
    const { caught } = this;
    this.gifts.caughtBy.clear();
    return caught;
  }

  showLines(lines: readonly LiveEarning[] = []): void {
    for (const { n, cur, evt, name } of lines) {
      if (n <= 0) continue;
      const title = `${stripMarkup(evt) || tr('online.live.live')} · ${stripMarkup(dataText(name))}`;
      const icon = cur === 'gems' ? GEM_ICON_HTML : '🟡';
      showToast(this.game.hud, html`<strong>${title}</strong>: +${icon}${fmtNumber(n)}`);
    }
  }
}
