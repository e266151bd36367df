/** The containers room's comings and goings: what the trunk calls to mount the panel, leave it and send it a key. */
import { setHtml } from '@/base/dom/html';
import { sleep } from '@/base/frames';
import { a11yState } from '@/shell/a11y/a11yState';
import { type ContainersPanel, followPlayer } from './ContainersPanel';
import { actOn, isAction } from './containerActs';
import { PANEL_PARTS, refreshContainers, renderContainers, tickContainers } from './containersView';
import { closeStage } from './openingStage';
import './containersPanel.lazy.css';

/**
 * Milliseconds between two runs of tickContainers.
 */
const TICK_MS = 1000;
/**
 * The wait before loadHall tries its download a second and last time.
 */
const RETRY_MS = 800;

/** What listens on the body of each panel that is mounted. */
const listening = new WeakMap<ContainersPanel, AbortController>();

/**
 * The order matters. The panel gets its elements first, and the empty parts are in the body before
 * the first render, because renderContainers skips a part that it can't find. The list that the
 * account already holds is drawn at once, and refreshContainers replaces it when the server
 * answers.
 */
export function mountContainers(panel: ContainersPanel, body: HTMLElement, scene: HTMLElement): void {
  panel.el = body;
  panel.sceneEl = scene;
  body.classList.add('cx-panel');
  setHtml(body, PANEL_PARTS);
  listen(panel, body);
  followPlayer(panel);
  if (panel.list.length === 0) {
    panel.list = panel.game.account.user?.containers ?? [];
    // The stamp goes with the list, here and wherever a new list is taken, so that both tell of
    // the same moment.
    panel.stamp = Date.now();
  }
  renderContainers(panel);
  // Mounting again without leaving would otherwise keep the old interval running beside the new
  // one.
  clearInterval(panel.timer);
  panel.timer = setInterval(() => tickContainers(panel), TICK_MS);
  void refreshContainers(panel);
  void loadHall(panel, scene);
}

/**
 * Undoes what mounting set up. The elements are let go last, since roomOf still needs panel.el to
 * find the layer around it.
 */
export function unmountContainers(panel: ContainersPanel): void {
  listening.get(panel)?.abort();
  clearInterval(panel.timer);
  closeStage(panel, { atOnce: true, refresh: false });
  panel.sheet = null;
  // Makes a hall that is still loading stale: if loadHall began as visit 3, the count is now 4,
  // and it gives up after its next wait.
  panel.loading++;
  panel.room3d?.dispose();
  panel.room3d = null;
  panel.ready3d = 'wait';
  roomOf(panel)?.classList.remove('gl-on');
  panel.sceneEl = panel.el = null;
}

/** True when the key closed something inside the room. */
export function escapeContainers(panel: ContainersPanel): boolean {
  // The stage goes before the sheet, so one press of the key closes one thing. With neither open
  // the answer is false, and the key is still free for the caller.
  if (panel.stage) closeStage(panel);
  else if (panel.sheet) closeSheet(panel);
  else return false;
  return true;
}

function listen(panel: ContainersPanel, body: HTMLElement): void {
  // A body that is mounted twice would otherwise answer each click twice.
  listening.get(panel)?.abort();
  const visit = new AbortController();
  listening.set(panel, visit);
  const { signal } = visit;
  body.addEventListener('click', ({ target }) => press(panel, target as Element), { signal });
  body.addEventListener('change', ({ target }) => pick(panel, target), { signal });
  body.addEventListener('pointerover', (event) => hover(panel, event), { signal });
  body.addEventListener('pointerleave', () => panel.room3d?.hover(null), { signal });
  // Scroll events of inner elements don't bubble, so they are caught on the way down; the hall
  // then lays itself out again.
  body.addEventListener('scroll', () => panel.room3d?.requestLayout(), { signal, capture: true, passive: true });
}

function press(panel: ContainersPanel, target: Element): void {
  const button = target.closest<HTMLButtonElement>('[data-act]');
  const action = button?.dataset.act;
  // Tested before the button, because the sheet's close button has no data-act and would be
  // dropped by the next case. The backdrop counts only when it is itself the target, so a click
  // inside the sheet does not close it.
  if (target.closest('[data-close-chances]') || target.matches('.cx-over')) closeSheet(panel);
  else if (!button || button.disabled) return;
  else if (action === 'chances' || action === 'passe') openSheet(panel, action);
  else if (isAction(action)) {
    const id = button.closest<HTMLElement>('[data-cx]')?.dataset.cx;
    if (id) void actOn(panel, action, id);
  }
}

function openSheet(panel: ContainersPanel, sheet: 'chances' | 'passe'): void {
  // Asking for the sheet that is already open closes it; focusIn then finds no close button and
  // leaves the focus alone.
  panel.sheet = panel.sheet === sheet ? null : sheet;
  renderContainers(panel);
  focusIn(panel, '[data-close-chances]');
}

function closeSheet(panel: ContainersPanel): void {
  panel.sheet = null;
  // Drawn before the focus moves: the foot is inert while a sheet is open, and an inert button
  // can't take the focus.
  renderContainers(panel);
  focusIn(panel, '#cx-chances');
}

function focusIn({ el }: ContainersPanel, selector: string): void {
  el?.querySelector<HTMLElement>(selector)?.focus({ preventScroll: true });
}

function pick({ picks }: ContainersPanel, target: EventTarget | null): void {
  if (target instanceof HTMLSelectElement && target.dataset.pick) picks.set(target.dataset.pick, target.value);
}

function hover({ room3d }: ContainersPanel, { pointerType, target }: PointerEvent): void {
  // A finger or a pen does not hover, so neither lights up a bay.
  if (pointerType !== 'mouse') return;
  room3d?.hover((target as Element).closest<HTMLElement>('[data-cx]')?.dataset.cx ?? null);
}

/** The layer that the trunk put around the panel and its scene. */
const roomOf = ({ el }: ContainersPanel): Element | null => el?.closest('.cx-room') ?? null;

/** The hall is an ornament: without it the cards draw crates of their own. */
async function loadHall(panel: ContainersPanel, scene: HTMLElement): Promise<void> {
  const visit = ++panel.loading;
  const isStale = () => visit !== panel.loading || !panel.el;
  const download = () => import('@/scenery/stages/ContainerRoom3d').catch(() => null);
  // A failed download gives null, which leads to one more try after the wait. If that fails too,
  // room ends up null and the panel is marked as having no hall.
  const module = (await download()) ?? (await sleep(RETRY_MS).then(download));
  if (isStale()) return;
  const { reduceMotion: calm, photo } = a11yState;
  const options = { quality: panel.game.renderer.quality, calm, photo } as const;
  const room = (await module?.ContainerRoom3d.create(scene, options)) ?? null;
  // The player may have left while the hall was being built. Unmounting could not dispose of a
  // room it had not been given, so that is done here.
  if (isStale()) {
    room?.dispose();
    return;
  }
  panel.room3d = room;
  panel.ready3d = room ? 'yes' : 'no';
  roomOf(panel)?.classList.add(room ? 'gl-on' : 'no-gl');
  // Drawing again also runs syncBays, which had no hall to tell until now.
  renderContainers(panel);
}
