/**
 * The prize reveal in 3D. The prize opens on a stage of its own, and then a card lists what was won. Over a sheet there
 * is only a short opening, out of which the sheet's own rows fly into place. Downloaded on first use.
 */
import { closeDialog } from '@/base/dom/dialogs';
import { html } from '@/base/dom/html';
import { screenBox } from '@/base/dom/screenBox';
import { prefetchModel } from '@/render/stage/modelFiles';
import { hideStageHold } from '../holdLayer';
import type { StageIntro, StageSpec } from '../rewardStage';
import { coverScene } from '../stageCover';
import { PRIZES_MODEL_URL } from '../stageOptions';
import { PrizeScene } from './PrizeScene';
import { inTurn, openOverlay, showCard, skipHtml } from './revealOverlay';

const TIMES_MS = { hold: 240, leave: 260, handOver: 320 } as const;
/** An intro with less time left than `shortest` is not worth its start. */
const INTRO_MS = { usual: 1800, shortest: 600, lead: 560 } as const;
// biome-ignore format: a table
const ROWS = {
  panel: { delayMs: 120, ms: 420, easing: 'cubic-bezier(0.16, 1, 0.3, 1)' },
  fly:   { delayMs: 40, apartMs: 60, ms: 480, easing: 'cubic-bezier(0.2, 0.9, 0.25, 1.1)' },
  fade:  { delayMs: 60, apartMs: 50, ms: 260 },
  shortestMs: 540,
} as const;

/**
 * The time left is judged when the turn comes, not at the call, since an earlier reveal may have
 * used it up. With 599 ms to `until` nothing opens and the line moves on; an intro without `until`
 * is played.
 */
export function playStage(spec: StageSpec): Promise<void> {
  return inTurn(() => {
    const { intro } = spec;
    if (!intro?.until || intro.until - Date.now() >= INTRO_MS.shortest) return new Reveal(spec).closed;
    // The overlay would have lifted the hold, but none is opened on this path.
    hideStageHold();
    return Promise.resolve();
  });
}

/** Fetches the models; the reveal does without them if it must. */
export async function warm(): Promise<void> {
  await prefetchModel(PRIZES_MODEL_URL).catch(() => {});
}

/**
 * `state` moves forward alone, from opening to shown to leaving, or straight to leaving for an
 * intro. `closed` resolves in `tearDown`, which the overlay calls once its dialog has gone,
 * whoever closed it.
 */
class Reveal {
  readonly closed: Promise<void>;
  private finish = (): void => {};
  private readonly root: HTMLElement;
  private scene: PrizeScene | null = null;
  /**
   * Does nothing until a scene stands, so `tearDown` may call it at whatever point the dialog
   * goes.
   */
  private uncover = (): void => {};
  private state: 'opening' | 'shown' | 'leaving' = 'opening';

  constructor(private readonly spec: StageSpec) {
    const { intro } = spec;
    this.closed = new Promise((resolve) => {
      this.finish = resolve;
    });
    const stage = html`<div class="st3-gl"></div>${skipHtml()}`;
    // With an intro, a click anywhere starts the hand-over. Otherwise the card's button closes and
    // a click elsewhere brings the card, or does nothing once it is there.
    const press = (closes: boolean): void => (closes || intro ? this.close() : this.show(true));
    const handlers = { press, key: () => press(this.state === 'shown'), gone: () => this.tearDown() };
    this.root = openOverlay(spec, stage, handlers, { classes: '', holdMs: TIMES_MS.hold });
    // Leaves `lead` for the rows to fly: the usual 1800 ms begin to close at 1240, and 700 ms left
    // at 140. The timer is not cleared, as `close` ignores it once leaving.
    if (intro) setTimeout(() => this.close(), introMs(intro) - INTRO_MS.lead);
    void this.openStage();
  }

  private async openStage(): Promise<void> {
    const { root, spec } = this;
    const host = root.querySelector<HTMLElement>('.st3-gl');
    const moments = {
      opened: () => (spec.intro ? this.close() : this.show(false)),
      charging: (on: boolean) => root.classList.toggle('charging', on),
    };
    const scene = host && (await PrizeScene.create(host, spec, moments));
    // The dialog may have gone during the wait. `tearDown` then found no scene to dispose of, so
    // the late one is disposed of here.
    if (!root.isConnected) {
      scene?.dispose();
      return;
    }
    if (!scene) {
      // Without a scene nothing will report the opening, so the card or the hand-over comes at
      // once.
      root.classList.add('no-gl');
      moments.opened();
      return;
    }
    this.scene = scene;
    this.uncover = coverScene();
    // The player was quicker than the models, and the scene has to catch up with the card.
    if (this.state !== 'opening') scene.skip();
  }

  /** `skipped` by the player, who then sees the prize open at once. */
  private show(skipped: boolean): void {
    if (this.state !== 'opening') return;
    this.state = 'shown';
    if (skipped && !this.spec.calm) this.scene?.skip();
    showCard(this.root);
  }

  private close(): void {
    // The button, a key, the intro's timer and the scene can all lead here, and the rows must be
    // handed over once.
    if (this.state === 'leaving') return;
    this.state = 'leaving';
    const { root, scene, spec } = this;
    if (spec.intro) {
      this.handOver(spec.intro);
      return;
    }
    root.classList.add('bye');
    scene?.leave();
    // The overlay stays for 260 ms so that its leaving can be seen; closing the dialog then leads
    // to `tearDown`.
    setTimeout(() => closeDialog(this.root), TIMES_MS.leave);
  }

  private handOver({ sheet, panel, rows }: StageIntro): void {
    // Without a scene the rows start from the middle of the window, a little above half its
    // height.
    const from = this.scene?.topOnScreen() ?? { x: innerWidth / 2, y: 0.45 * innerHeight };
    sheet.classList.add('st3-handoff', 'st3-clear');
    const { delayMs, ms, easing } = ROWS.panel;
    const below = { opacity: 0, transform: 'translateY(22px) scale(0.96)' };
    // The backwards fill holds the first frame during the delay; without it the panel would show
    // in place and then jump.
    panel.animate([below, { opacity: 1, transform: 'none' }], {
      duration: ms,
      delay: delayMs,
      easing,
      fill: 'backwards',
    });
    for (const [row, element] of rows.entries()) {
      if (this.spec.quality === 'low') fadeIn(element, row);
      else flyIn(element, row, from);
    }
    const { fly, shortestMs } = ROWS;
    // Three rows take 40 + 60 * 2 + 480 = 640 ms. One row takes 520, so `shortestMs` applies,
    // which is also when the panel comes to rest (120 + 420). Fading rows end sooner and are
    // covered too.
    const lastMs = fly.delayMs + fly.apartMs * (rows.length - 1) + fly.ms;
    setTimeout(
      () => {
        this.root.classList.add('handing');
        setTimeout(() => {
          closeDialog(this.root);
          sheet.classList.remove('st3-handoff', 'st3-clear');
        }, TIMES_MS.handOver);
      },
      Math.max(shortestMs, lastMs),
    );
  }

  private tearDown(): void {
    // Makes a pending intro timer harmless when the dialog was closed from outside.
    this.state = 'leaving';
    this.uncover();
    this.scene?.dispose();
    this.finish();
  }
}

/**
 * The lower bound keeps the constructor's delay from going below zero. With 1000 ms to `until` the
 * result is 1000, and without `until` it is `ms`.
 */
function introMs({ ms = INTRO_MS.usual, until }: StageIntro): number {
  return Math.max(INTRO_MS.lead, Math.min(ms, until === undefined ? Infinity : until - Date.now()));
}

function fadeIn(row: HTMLElement, place: number): void {
  const { delayMs, apartMs, ms } = ROWS.fade;
  const timing = { duration: ms, delay: delayMs + apartMs * place, easing: 'ease-out', fill: 'backwards' } as const;
  row.animate([{ opacity: 0 }, { opacity: 1 }], timing);
}

/** Out of the parcel, to where the sheet has it. */
function flyIn(row: HTMLElement, place: number, from: { x: number; y: number }): void {
  const { delayMs, apartMs, ms, easing } = ROWS.fly;
  const box = screenBox(row);
  // From the row's middle to the starting point: a row at left 100 and 200 wide has its middle at
  // 200, so a start at 300 gives x = 100.
  const [x, y] = [from.x - box.left - box.width / 2, from.y - box.top - box.height / 2];
  // The middle step names no transform, so the row is opaque early while its flight spans the
  // whole duration.
  const steps = [
    { opacity: 0, transform: `translate(${x}px, ${y}px) scale(0.3)` },
    { opacity: 1, offset: 0.3 },
    { opacity: 1, transform: 'none' },
  ];
  row.animate(steps, { duration: ms, delay: delayMs + apartMs * place, easing, fill: 'backwards' });
}
