/** The items that the relay lays on a room's road, gems and the joke hammer, and who was struck by it. */
import { AdditiveBlending, type Object3D, Sprite, SpriteMaterial } from 'three';
import { html, stripMarkup } from '@/base/dom/html';
import { zoeiraFreeze } from '@/core/race/zoeira';
import { GEM_ICON_HTML } from '@/economy/currency';
import { showToast } from '@/hud/race/Notices';
import { sendLive } from '@/online/relay/clientMessages';
import { a11yState } from '@/shell/a11y/a11yState';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import type { LiveDrop, LiveHammer, LiveItemNews, LivePick } from '../../liveRecords';
import type { LiveGame } from '../LiveGame';
import { banScreen, liveBanner, livePop } from '../liveOverlay';
import { modsApply, myPid } from '../liveRace';
import { softDot } from '../worldFx/fxLook';
import { banTagMaterial, hammerMesh } from './banHammer';
import { animateGem, GemItem, GemPops } from './gemItems';

registerTexts({
  'online.live.hammer': '🔨 O martelo do ban caiu na pista!<small>Quem passar por cima… vai ver</small>',
  'online.live.gemCap': 'Limite de diamantes atingido',
  'online.live.gotBan': '<strong>{who}</strong> tomou o BAN 🔨',
});

/** Metres and seconds; z is negative ahead of the player. */
const REACH = { along: 5, across: 1.9, askEvery: 0.4 } as const;
const SEEN = { ahead: -420, behind: 60, lostM: 120 } as const;
const HAMMER_TURN = 2.4;
/** Nobody drives so far in one step: the player was put elsewhere. */
const JUMP_M = 80;
const LONGEST_NAME = 20;

const PLATE = { width: 2.6, height: 1, y: 3.9, lasts: 5 } as const;
const OWN_GLOW = {
  lasts: 6,
  width: 6,
  height: 3,
  y: 0.8,
  still: 0.3,
  least: 0.22,
  pulse: 0.16,
  rate: 3.9,
  soft: 0.6,
} as const;

interface RoomItem extends LiveDrop {
  mesh: Object3D;
  /** When the relay was last asked for it, on the layer's clock. */
  sent: number;
}

export class RoomItems {
  readonly items = new Map<number, RoomItem>();
  /** The player's distance when the bursts of gems were last moved. */
  popPrevD = 0;
  readonly gemPops: GemPops;
  /** The plates over the players who were struck, and until when each stays, on the layer's clock. */
  readonly banMarks = new Map<number, { mark: Sprite; until: number }>();
  /** Seconds left of the player's own red glow. */
  myBanT = 0;
  readonly myBanMark = ownGlow();

  constructor(root: LiveGame['group']) {
    this.gemPops = new GemPops(root);
    this.myBanMark.visible = false;
    root.add(this.myBanMark);
  }
}

function ownGlow(): Sprite {
  const light = new SpriteMaterial({
    map: softDot(),
    color: '#ff3040',
    transparent: true,
    depthWrite: false,
    blending: AdditiveBlending,
    fog: false,
  });
  const glow = new Sprite(light);
  glow.scale.set(OWN_GLOW.width, OWN_GLOW.height, 1);
  return glow;
}

/** What the relay tells of the items. */
export function onItem(live: LiveGame, news: LiveItemNews): void {
  if (news.t === 'lvdrop') putDown(live, news);
  else if (news.t === 'lvpick') taken(live, news);
  else onHammer(live, news);
}

function putDown({ items, group, game }: LiveGame, { i, k, d, x, by }: LiveDrop): void {
  if (items.items.has(i)) return;
  const mesh = k === 'hammer' ? hammerMesh() : new GemItem();
  mesh.visible = false;
  items.items.set(i, { i, k, d, x, by, mesh, sent: 0 });
  group.add(mesh);
  if (k === 'hammer' && by !== myPid(game)) liveBanner(trHtml('online.live.hammer'), 'ceo');
}

function taken({ items, game }: LiveGame, { i, pid, cap, n = 0 }: LivePick): void {
  const mine = pid > 0 && pid === myPid(game);
  const item = items.items.get(i);
  // Whoever has enough leaves it to the others.
  if (cap && !(item && mine)) return;
  items.items.delete(i);
  if (cap) {
    item?.mesh.removeFromParent();
    livePop(tr('online.live.gemCap'));
    return;
  }
  if (item?.k === 'gem') items.gemPops.start(item.mesh, mine);
  else item?.mesh.removeFromParent();
  if (mine && n > 0) livePop(html`+${GEM_ICON_HTML}${n}`);
}

const shortName = (name: string): string => stripMarkup(name).slice(0, LONGEST_NAME);

function onHammer(live: LiveGame, { pid, n, by, tag }: LiveHammer): void {
  const { game, items } = live;
  if (pid === 0 || pid !== myPid(game)) {
    strikeOther(live, pid, shortName(n));
    return;
  }
  const isHeld = game.settings.zoeira && game.online.mode === 'free' && modsApply(game);
  banScreen(shortName(by) || 'CEO', { wearsTag: tag === 1, isHeld });
  if (!isHeld) return;
  zoeiraFreeze(game);
  items.myBanT = OWN_GLOW.lasts;
}

function strikeOther({ game, items, group, clock }: LiveGame, pid: number, who: string): void {
  showToast(game.hud, trHtml('online.live.gotBan', { who }));
  dropPlate(items, pid);
  const mark = new Sprite(banTagMaterial());
  mark.scale.set(PLATE.width, PLATE.height, 1);
  mark.visible = false;
  group.add(mark);
  items.banMarks.set(pid, { mark, until: clock + PLATE.lasts });
}

function dropPlate({ banMarks }: RoomItems, pid: number): void {
  const plate = banMarks.get(pid);
  plate?.mark.removeFromParent();
  plate?.mark.material.dispose();
  banMarks.delete(pid);
}

export function updateItems(live: LiveGame, dt: number, distance: number, running: boolean): void {
  const { items, game } = live;
  const drivenM = distance - items.popPrevD;
  items.popPrevD = distance;
  items.gemPops.update(dt, Math.abs(drivenM) < JUMP_M ? drivenM : 0);

  const canPick = running && myPid(game) > 0;
  for (const item of items.items.values()) {
    show(item, live.clock, dt, distance);
    if (canPick) askFor(live, item, distance);
    if (distance - item.d <= SEEN.lostM) continue;
    item.mesh.removeFromParent();
    items.items.delete(item.i);
  }
  if (items.banMarks.size > 0) placePlates(live);
  if (items.myBanT > 0) glow(live, dt);
}

function show({ i, d, x, mesh }: RoomItem, clock: number, dt: number, distance: number): void {
  const z = distance - d;
  mesh.position.set(x, 0, z);
  mesh.visible = z > SEEN.ahead && z < SEEN.behind;
  if (!mesh.visible) return;
  if (mesh instanceof GemItem) animateGem(mesh, clock, i, dt);
  else if (!a11yState.reduceMotion) mesh.rotation.y += HAMMER_TURN * dt;
}

/** The relay alone decides who gets it. An answer may be lost, so the game asks again while the item is near. */
function askFor({ game, clock }: LiveGame, item: RoomItem, distance: number): void {
  if (item.by === myPid(game) || clock - item.sent <= REACH.askEvery) return;
  if (Math.abs(item.d - distance) > REACH.along || Math.abs(item.x - game.player.x) > REACH.across) return;
  item.sent = clock;
  sendLive(game.mp, { act: 'pick', i: item.i });
}

function placePlates({ items, game, clock }: LiveGame): void {
  for (const [pid, { mark, until }] of items.banMarks) {
    let isHere = false;
    for (const { id, group } of game.remotes.cars) {
      if (id !== pid) continue;
      isHere = true;
      mark.visible = group.visible;
      mark.position.set(group.position.x, PLATE.y, group.position.z);
    }
    if (!isHere || clock > until) dropPlate(items, pid);
  }
}

function glow({ items, game, clock }: LiveGame, dt: number): void {
  const { myBanMark } = items;
  items.myBanT -= dt;
  myBanMark.visible = items.myBanT > 0;
  myBanMark.position.set(game.player.x, OWN_GLOW.y, game.player.root.position.z);
  const pulse = OWN_GLOW.least + OWN_GLOW.pulse * (0.5 + 0.5 * Math.sin(OWN_GLOW.rate * clock));
  myBanMark.material.opacity =
    (a11yState.reduceMotion ? OWN_GLOW.still : pulse) * (a11yState.photo ? OWN_GLOW.soft : 1);
}

export function clearItems({ items }: LiveGame): void {
  for (const { mesh } of items.items.values()) mesh.removeFromParent();
  items.items.clear();
  items.gemPops.clear();
  for (const pid of items.banMarks.keys()) dropPlate(items, pid);
  items.myBanT = 0;
  items.myBanMark.visible = false;
}
